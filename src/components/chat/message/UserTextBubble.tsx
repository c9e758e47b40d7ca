/** The bubble of a user's message, with everything that was sent along. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { MessageLongPressContext } from '@/components/ui/bubble/cardLongPress';
import { MessageMenuSurface } from '@/components/ui/bubble/MessageMenuSurface';
import { useWobbaBubbleMaxWidth, wobbaBubbleStyles } from '@/components/ui/bubble/WobbaBubble';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { sync } from '@/sync/sync';
import { requestReplyJump } from '@/sync/transcript/jumps/replyJump';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import {
  USER_TEXT_COLLAPSE_THRESHOLD_PX,
  USER_TEXT_COLLAPSED_HEIGHT_PX,
} from '@/sync/transcript/transcriptLimits';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { useIsCompactDisplay } from '../displayMode';
import { HumanErrorNotice } from '../errors/HumanErrorNotice';
import { classifyTerminalFailure } from '../errors/humanError';
import { AutoCollapse } from '../fold/AutoCollapse';
import { userTextFoldKey } from '../fold/foldMemory';
import { imagePreviewOpener } from '../images/imagePreview';
import { ReplyQuoteStrip } from '../ReplyCapsule';
import { DeliveryMark } from './DeliveryMark';
import { MessageImages } from './MessageImages';
import { type BranchOffers, userMenuEntries } from './messageMenu';
import { reportFailure } from './reportFailure';
import { SharedMessageExtras } from './SharedMessageExtras';
import type { TurnButton } from './TurnActionButton';
import { TurnFrame } from './TurnFrame';
import { UserAttachmentChips } from './UserAttachmentChips';
import { useMessageBubble } from './useMessageBubble';
import { userTextModel } from './userTextModel';

type UserTextBubbleProps = { message: UserTextMessage; sessionId: string; branch?: BranchOffers };

export function UserTextBubble({ message, sessionId, branch }: UserTextBubbleProps) {
  const { theme } = useUnistyles();
  const compact = useIsCompactDisplay(sessionId);
  const maxWidth = useWobbaBubbleMaxWidth();
  const openPreview = imagePreviewOpener(sessionId);
  const { shownText, copyText, share, reply, startsFolded, cardId, failedTaskId } = userTextModel(message);
  const bubble = useMessageBubble({
    side: 'user',
    sessionId,
    message,
    markdown: shownText,
    copyText,
    copyLabel: t('i18nSession.copyMessage'),
    buildEntries: (copy) => userMenuEntries({ sessionId, message, shownText, compact, copy }, branch),
  });
  const buttons =
    message.meta?.deliveryState === 'sending' ? [] : [bubble.copyButton, ...branchButtons(branch)];
  const quotedId = reply?.messageId;

  return (
    <TurnFrame
      side="user"
      createdAt={message.createdAt}
      buttons={buttons}
      menuEntries={bubble.surfaceProps.menuEntries}
    >
      <View style={styles.row}>
        {message.meta?.deliveryState && <DeliveryMark meta={message.meta} cardId={cardId} />}
        <MessageLongPressContext value={bubble.longPressContext}>
          <MessageMenuSurface
            {...bubble.surfaceProps}
            style={[wobbaBubbleStyles.user, { maxWidth }, bubble.surfaceStyle]}
          >
            <MessageImages message={message} sessionId={sessionId} onPress={openPreview} />
            {reply && (
              <ReplyQuoteStrip
                excerpt={reply.excerpt}
                onPress={quotedId ? () => requestReplyJump(sessionId, quotedId) : undefined}
              />
            )}
            <AutoCollapse
              threshold={USER_TEXT_COLLAPSE_THRESHOLD_PX}
              collapsedHeight={USER_TEXT_COLLAPSED_HEIGHT_PX}
              initiallyCollapsed={startsFolded}
              persistKey={userTextFoldKey(message.id)}
              fadeColor={theme.colors.accent.subtle}
            >
              {failedTaskId ? (
                <FailedTaskNotice
                  text={shownText}
                  taskId={failedTaskId}
                  sessionId={sessionId}
                  compact={compact}
                />
              ) : (
                !!shownText && (
                  <MarkdownView
                    {...bubble.markdownProps}
                    onOptionPress={({ title }) => sendAtOnce(sessionId, title)}
                  />
                )
              )}
            </AutoCollapse>
            {share ? (
              <SharedMessageExtras
                share={share}
                messageId={message.id}
                sessionId={sessionId}
                onPreviewImage={openPreview}
              />
            ) : (
              message.attachments && (
                <UserAttachmentChips
                  sessionId={sessionId}
                  messageId={message.id}
                  attachments={message.attachments}
                />
              )
            )}
            {!!failedTaskId && !compact && <FailedTaskLink taskId={failedTaskId} />}
            {bubble.reactions}
          </MessageMenuSurface>
        </MessageLongPressContext>
      </View>
    </TurnFrame>
  );
}

function branchButtons(branch: BranchOffers | undefined): TurnButton[] {
  if (!branch) return [];
  const { pending: disabled, regainsFocus: autoFocus, edit, resend } = branch;
  const resendIcon = disabled ? 'sync-outline' : 'refresh-outline';
  return [
    {
      key: 'edit',
      label: t('i18nSession.editResend'),
      icon: 'pencil-outline',
      disabled,
      autoFocus,
      onPress: edit,
    },
    { key: 'resend', label: t('i18nSession.resend'), icon: resendIcon, disabled, onPress: resend },
  ];
}

/** The user sees a failure on the new message's own bubble. */
function sendAtOnce(sessionId: string, text: string): Promise<unknown> {
  return sync
    .sendMessage(sessionId, text)
    .catch((error) => frontendLog(`[message] option not sent: ${errorText(error)}`, 'warn'));
}

function FailedTaskNotice(props: { text: string; taskId: string; sessionId: string; compact: boolean }) {
  const { text, taskId, sessionId, compact } = props;
  const report = () =>
    reportFailure(sessionId, { sessionId: taskId, error: { message: text, recoverable: false } });
  return (
    <HumanErrorNotice
      raw={text}
      kind={classifyTerminalFailure(text)}
      showDetails={!compact}
      onReportIssue={compact ? undefined : report}
    />
  );
}

function FailedTaskLink({ taskId }: { taskId: string }) {
  const { theme } = useUnistyles();
  return (
    <PlainPressable role="link" onPress={() => openConversation(taskId)} feedback="fill" style={styles.link}>
      <Icon name="open-outline" size={14} color={theme.colors.textLink} />
      <Text style={styles.linkText}>{t('i18nSession.failedBackground')}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    justifyContent: 'flex-end',
    alignItems: 'center',
    gap: 6,
  },
  link: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    marginTop: 6,
  },
  linkText: { fontSize: 13, color: theme.colors.ink.textLink },
}));
