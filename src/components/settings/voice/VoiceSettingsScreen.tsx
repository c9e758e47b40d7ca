import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { t } from '@/text';

/** STAND-IN: there are no calls yet whose model and voice could be chosen here. */
export function VoiceSettingsScreen() {
  return (
    <CenteredNotice
      icon="mic-outline"
      title={t('settingsNavigation.voice')}
      hint={t('wobbaUi.notAvailableYet')}
      testID="screen-settings-voice"
    />
  );
}
