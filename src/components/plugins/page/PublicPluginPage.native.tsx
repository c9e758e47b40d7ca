import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { t } from '@/text';
import type { PublicPageAddress } from './publicPageBroker';

/** A phone's web view can't be restricted to a single document. */
export function PublicPluginPage(_address: PublicPageAddress) {
  return <CenteredNotice icon={null} hint={t('publicPage.nativeUnsupported')} />;
}
