import { type ReactNode, use } from 'react';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { IconButton } from '@/components/ui/IconButton';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';

/** Any conversation as the phone's home. Outside of the persona home it brings a drawer of its own. */
export function PhoneSelectedConversation({ sessionId, notice }: { sessionId: string; notice?: ReactNode }) {
  const openDrawer = use(PhoneHomeDrawerContext);
  if (!openDrawer) {
    return (
      <PhoneHomeDrawer shows={sessionId}>
        <PhoneSelectedConversation sessionId={sessionId} />
      </PhoneHomeDrawer>
    );
  }
  return (
    <ThreadSessionPage
      key={sessionId}
      id={sessionId}
      statusStrip={notice}
      headerLeading={
        <IconButton
          icon="menu-outline"
          size={24}
          label={t('i18nWobba.openSidebar')}
          hitSlop={12}
          onPress={openDrawer}
          testID="open-drawer"
        />
      }
    />
  );
}
