/** What the chat list shows below its rows. */
import { useEffect } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ConversationInteractionLinks } from '@/components/decisions/LegacyInteractionEntry';
import { useOpenRequests } from '@/components/decisions/useOpenRequests';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { Icon } from '@/components/ui/icons/Icon';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { useSessionControlledByUser } from '@/sync/store/sessionHooks';
import { runtimeNoticeText } from '@/sync/transcript/live/liveNotices';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { LiveBubble } from '../live/LiveBubble';

type ChatListFooterAreaProps = {
  sessionId: string;
  notice: string | null;
  /** Called for each layout of an agent's request, with which the footer begins. */
  onRequest: (requestId: string, footerHeight: number) => void;
  /** Keeps its identity. */
  onRequestEnd: () => void;
};

export function ChatListFooterArea({ sessionId, notice, onRequest, onRequestEnd }: ChatListFooterAreaProps) {
  const controlledByUser = useSessionControlledByUser(sessionId);
  const { permission, secret, question } = useOpenRequests(sessionId);
  const requestId = (permission ?? secret ?? question)?.id;
  useEffect(() => (requestId ? onRequestEnd : undefined), [requestId, onRequestEnd]);
  const showRequest = ({ nativeEvent }: LayoutChangeEvent) => {
    if (requestId) onRequest(requestId, nativeEvent.layout.height);
  };
  return (
    <View style={styles.footer} onLayout={showRequest}>
      <ConversationInteractionLinks sessionId={sessionId} />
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
  warningText: { ...ui.type.caption, flexShrink: 1, color: theme.colors.ink.box.warning.text },
}));
