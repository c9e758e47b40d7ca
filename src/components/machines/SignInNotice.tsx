import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { t } from '@/text';

/** Replaces content that requires an account. */
export function SignInNotice({ hint }: { hint?: string }) {
  return (
    <CenteredNotice icon="cloud-offline-outline" title={t('i18nSettings.signInRequired')} hint={hint}>
      <Button label={t('i18nSettings.signIn')} onPress={() => navigateToSettings('account')} />
    </CenteredNotice>
  );
}
