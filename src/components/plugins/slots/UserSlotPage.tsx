/** The page or the website that an entry of the user's own opens. */
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useUserSlotsVisible } from '@/hooks/useUserSlots';
import type { UserSlotEntry } from '@/sync/uiSlots/slotState';
import type { UserPageContext } from '@/sync/uiSlots/userPageBridge';
import { t } from '@/text';
import { HtmlNative } from './HtmlNative';
import { UrlTarget } from './UrlTarget';

type UserSlotPageProps = {
  resolved: UserSlotEntry;
  /** The HTML of the page, for an entry that opens one. */
  html: string | undefined;
  context: UserPageContext;
  /** Closes the dialog around the page, which would hide the conversation that the page opens. */
  onClose?: () => void;
  covered?: boolean;
};

export function UserSlotPage({ resolved, html, ...rest }: UserSlotPageProps) {
  if (!useUserSlotsVisible()) return null;
  const { slug, entry } = resolved;
  const { id, title, target } = entry;
  if (target.kind === 'url') return <UrlTarget key={`${slug}/${id}`} url={target.url} title={title} />;
  if (!html) return <CenteredNotice icon={null} hint={t('plugins.pageTitle')} />;
  return <HtmlNative key={`${slug}/${id}`} html={html} title={title} {...rest} />;
}
