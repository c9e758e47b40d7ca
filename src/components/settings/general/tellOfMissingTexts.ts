import { showActionToast } from '@/components/ui/toast/toast';
import { getCurrentLanguage, t, textsReady } from '@/text';

/** Most texts are in English in every language so far: without a word, choosing another would seem broken. */
export async function tellOfMissingTexts(): Promise<void> {
  await textsReady();
  if (getCurrentLanguage() === 'en') return;
  showActionToast({
    title: t('settingsLanguage.notTranslatedYet'),
    icon: 'globe-outline',
    position: 'bottom',
  });
}
