/** What the chat list shows below its rows. */
import { useRef } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ConversationInteractionLinks } from '@/components/decisions/LegacyInteractionEntry';
import { useOpenRequests } from '@/components/decisions/useOpenRequests';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { Icon } from '@/components/ui/icons/Icon';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { useSessionControlledByUser } from '@/sync/store/sessionHooks';
import { runtimeNoticeText } from '@/sync/transcript/live/liveNotices';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { LiveBubble } from '../live/LiveBubble';

type ChatListFooterAreaProps = {
  sessionId: string;
  notice: string | null;
  /**
   * Scrolls to the start of an agent's request, with which the footer begins. Returns false if there was no need to.
   */
  onRequest: (footerHeight: number) => boolean;
};

export function ChatListFooterArea({ sessionId, notice, onRequest }: ChatListFooterAreaProps) {
  const controlledByUser = useSessionControlledByUser(sessionId);
  const { permission, secret, question } = useOpenRequests(sessionId);
  const requestId = (permission ?? secret ?? question)?.id;
  const shownId = useRef<string>(undefined);
  const showRequest = ({ nativeEvent }: LayoutChangeEvent) => {
    if (!requestId || shownId.current === requestId) return;
    if (onRequest(nativeEvent.layout.height)) shownId.current = requestId;
  };
  return (
    <View style={styles.footer} onLayout={showRequest}>
      {/* What unfolds at the very end is only seen if the list goes on following its end. */}
      <UnfoldingContext value={null}>
        <ConversationInteractionLinks sessionId={sessionId} />
      </UnfoldingContext>
      {!!notice && <RuntimeNoticeBubble notice={notice} />}
      <ChatFooter controlledByUser={controlledByUser} />
    </View>
  );
}

export function RuntimeNoticeBubble({ notice }: { notice: string }) {
  return (
    <LiveBubble>
      <MarkdownView markdown={runtimeNoticeText(notice)} />
    </LiveBubble>
  );
}

/** @param controlledByUser a terminal controls the session, not the app */
export function ChatFooter({ controlledByUser }: { controlledByUser: boolean }) {
  const { theme } = useUnistyles();
  if (!controlledByUser) return null;
  return (
    <View style={styles.warning}>
      <Icon name="information-circle" size={16} color={theme.colors.box.warning.text} />
      <Text style={styles.warningText}>{t('i18nSession.terminalPermissions')}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  footer: { paddingBottom: ui.space[2] },
  warning: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: ui.space[2],
    maxWidth: layout.maxWidth,
    marginHorizontal: ui.space[4],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.box.warning.background,
  },
  warningText: { ...ui.type.caption, flexShrink: 1, color: theme.colors.text },
}));
