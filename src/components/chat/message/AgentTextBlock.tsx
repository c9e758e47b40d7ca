/** One text of the agent: a part of its reply, or of its thinking. */
import { useState } from 'react';
import { wobbaBubbleFillsColumn } from '@/components/ui/bubble/bubbleWidth';
import { MessageLongPressContext } from '@/components/ui/bubble/cardLongPress';
import { VanishingContext } from '@/components/ui/bubble/vanishing';
import { WobbaAgentBubble } from '@/components/ui/bubble/WobbaBubble';
import { useWobbaFailureFold } from '@/sync/personas/useWobbaFailureFold';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { useIsCompactDisplay } from '../displayMode';
import { HumanErrorNotice } from '../errors/HumanErrorNotice';
import { imagePreviewOpener } from '../images/imagePreview';
import { MessageImages } from './MessageImages';
import { agentMenuEntries, type PluginOffers, pluginActionIcon } from './messageMenu';
import { ReplyMarkdown } from './ReplyMarkdown';
import { reportFailure } from './reportFailure';
import { ThinkingBox } from './ThinkingBox';
import type { TurnButton } from './TurnActionButton';
import { TurnFrame } from './TurnFrame';
import type { TurnForkAction, TurnPluginAction } from './turnActions';
import { useMessageBubble } from './useMessageBubble';
import { usePluginActionStates } from './usePluginActionStates';
import { useReplyFiles } from './useReplyFiles';
import { WobbaFileChips } from './WobbaFileChips';
import { wobbaArtifactText } from './wobbaMessageFiles';

type AgentTextBlockProps = {
  message: AgentTextMessage;
  sessionId: string;
  forkAction?: TurnForkAction;
  pluginActions?: readonly TurnPluginAction[];
};

export function AgentTextBlock(props: AgentTextBlockProps) {
  const { message, sessionId } = props;
  return message.isThinking ? <ThinkingBox message={message} sessionId={sessionId} /> : <Reply {...props} />;
}

function Reply(props: AgentTextBlockProps) {
  const { message, sessionId } = props;
  const compact = useIsCompactDisplay(sessionId);
  const files = useReplyFiles(sessionId, message);
  const folded = useWobbaFailureFold(sessionId, compact && message.error ? message.id : null);
  const shownText = compact ? wobbaArtifactText(message.text, files) : message.text;
  const isEmpty = !message.error && !shownText.trim() && !message.images?.length && files.length === 0;
  if (folded || (compact && isEmpty)) return null;
  return <ReplyBubble {...props} compact={compact} shownText={shownText} files={files} />;
}

type ReplyBubbleProps = AgentTextBlockProps & {
  compact: boolean;
  shownText: string;
  files: readonly string[];
};

function ReplyBubble({
  message,
  sessionId,
  forkAction,
  pluginActions,
  compact,
  shownText,
  files,
}: ReplyBubbleProps) {
  const { error } = message;
  const openPreview = imagePreviewOpener(sessionId);
  const plugins = { ...usePluginActionStates(), actions: pluginActions ?? [] };
  const report = error && (() => reportFailure(sessionId, { sessionId, error }));
  const bubble = useMessageBubble({
    side: 'agent',
    sessionId,
    message,
    markdown: shownText,
    // A reply that only names its file shows no text, and would empty the clipboard.
    copyText: shownText || message.text,
    copyLabel: t('i18nSession.copyReply'),
    buildEntries: (copy) =>
      agentMenuEntries(
        { sessionId, message, shownText, compact, copy },
        { report, plugins, fork: forkAction },
      ),
  });
  const buttons = [bubble.copyButton, ...pluginButtons(plugins), ...forkButtons(forkAction)];
  const [isGone, setGone] = useState(false);
  const mayVanish = ONE_BLOCK.test(shownText) && !message.images?.length && files.length === 0;

  return (
    <TurnFrame
      side="agent"
      createdAt={message.createdAt}
      buttons={buttons}
      menuEntries={bubble.surfaceProps.menuEntries}
      style={[!compact && bubble.hasReactions && { marginBottom: ui.space[2] }, isGone && GONE]}
    >
      <MessageLongPressContext value={bubble.longPressContext}>
        <WobbaAgentBubble
          {...bubble.surfaceProps}
          fill={wobbaBubbleFillsColumn(shownText)}
          style={bubble.surfaceStyle}
        >
          {error ? (
            <HumanErrorNotice
              raw={[error.code, message.text].filter(Boolean).join('\n')}
              showDetails={!compact}
              onReportIssue={report}
            />
          ) : (
            !!shownText.trim() && (
              <VanishingContext value={mayVanish ? setGone : null}>
                <ReplyMarkdown {...bubble.markdownProps} messageId={message.id} author="agent" />
              </VanishingContext>
            )
          )}
          {files.length > 0 && (
            <WobbaFileChips sessionId={sessionId} text={message.text} outputPaths={files} />
          )}
          <MessageImages message={message} sessionId={sessionId} onPress={openPreview} />
          {bubble.reactions}
        </WobbaAgentBubble>
      </MessageLongPressContext>
    </TurnFrame>
  );
}

/** A text that is a single fenced block. */
const ONE_BLOCK = /^```[^`]*```\s*$/;
const GONE = { display: 'none' } as const;

function pluginButtons({ actions, states, run }: PluginOffers): TurnButton[] {
  return actions.map((action) => {
    const state = states.get(action.id);
    return {
      key: `plugin-${action.id}`,
      label: action.title,
      icon: state === 'pending' ? 'sync-outline' : pluginActionIcon(action, state),
      done: state === 'done',
      disabled: state === 'pending',
      onPress: () => run(action),
    };
  });
}

function forkButtons(fork: TurnForkAction | undefined): TurnButton[] {
  if (!fork) return [];
  const icon = fork.pending ? 'sync-outline' : 'git-branch-outline';
  return [
    { key: 'fork', label: t('i18nSession.forkHere'), icon, disabled: fork.pending, onPress: fork.onPress },
  ];
}
