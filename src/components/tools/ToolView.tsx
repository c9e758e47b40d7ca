/** The card of one tool call: what was called and how it went, the rest on request. */
import { router } from 'expo-router';
import { memo, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { InlineUiActions } from '@/components/generativeUi/inlineUiActions';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { touchSize } from '@/components/ui/hitArea';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { onDemand } from '@/components/ui/onDemand';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { sessionSendToBackground } from '@/sync/ops/interactions';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { sessionHref } from '@/sync/personas/wobbaRoutes';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { sync } from '@/sync/sync';
import {
  answersWithInterface,
  mcpServerOf,
  supportsHostBackgroundTransfer,
} from '@/sync/transcript/items/toolTraits';
import type { DisplayMessage, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { TOOL_CARD_TIP_LINE_HEIGHT, TOOL_CARD_TIP_ROW_HEIGHT } from '@/sync/transcript/transcriptLimits';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { FontWeights, semiBoldText, Typography } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { isTauri } from '@/utils/tauri';
import { PermissionFooter } from './permission/PermissionFooter';
import { ImageGenerationPlaceholder, ToolCardBody } from './ToolCardBody';
import { TOOL_BODY_INSET } from './ToolPieces';
import { getToolCardExpanded, rememberToolCardExpanded, toolCardDisclosureKey } from './toolCardDisclosure';
import { type ToolCardPresentation, toolCardPresentation } from './toolCardPresentation';
import { inputOf } from './toolRule';
import { extractMcpUiResourceBlocks } from './toolText';
import { ToolCardContext } from './useUnfolded';
import { WobbaDispatchLine } from './WobbaDispatchLine';

const McpUiResourceBlock = onDemand(() =>
  import('@/components/generativeUi/McpUiResourceBlock').then((module) => module.McpUiResourceBlock),
);

type ToolViewProps = {
  tool: ToolCall;
  metadata?: Metadata | null;
  /** The side chain that the call opened. */
  messages?: readonly DisplayMessage[];
  sessionId?: string;
  messageId?: string;
  /** Replaces the effect of a press on the header, which otherwise opens or closes the card. */
  onPress?: () => void;
};

const NO_MESSAGES: readonly DisplayMessage[] = [];

export const ToolView = memo(function ToolView(props: ToolViewProps) {
  const { name, input } = props.tool;
  const startsThread = name === 'dispatch_task' && !Array.isArray(inputOf({ input }).tasks);
  return startsThread ? <ThreadStart {...props} /> : <ToolCard {...props} />;
});

/** Only the main thread of a persona lists its threads. */
function ThreadStart(props: ToolViewProps) {
  const { tool, sessionId } = props;
  const wobbaId = useWobbaForMainThread(sessionId)?.id;
  if (!wobbaId) return <ToolCard {...props} />;
  return <WobbaDispatchLine wobbaId={wobbaId} tool={tool} sessionId={sessionId} />;
}

function ToolCard({
  tool,
  metadata = null,
  messages = NO_MESSAGES,
  sessionId,
  messageId,
  onPress,
}: ToolViewProps) {
  const disclosureKey = toolCardDisclosureKey({ sessionId, messageId, callId: tool.callId });
  const { permission } = tool;
  const isWaiting = permission?.status === 'pending';
  const [isExpanded, toggle] = useDisclosure(disclosureKey, tool.state === 'error');
  const shown = toolCardPresentation({ tool, metadata, messages });
  if (!shown) return null;

  const { isMinimal, hasError, viewShowsError } = shown;
  const isOpen = isExpanded && !isMinimal;
  const showsAnswer = permission && !isWaiting && tool.name !== 'AskUserQuestion';
  // A command that still waits for permission can't be moved to the background yet.
  const canMove = !isWaiting && supportsHostBackgroundTransfer(metadata, tool);
  return (
    <>
      <View style={styles.card} testID="tool-view">
        <Header tool={tool} shown={shown} isOpen={isOpen} onPress={onPress ?? toggle}>
          {!!sessionId && canMove && <BackgroundButton sessionId={sessionId} callId={tool.callId} />}
          {isOpen && !!sessionId && !!messageId && (
            <IconButton
              icon="expand-outline"
              label={t('tools.fullView.open')}
              size={16}
              onPress={() =>
                router.push(`${sessionHref(sessionId)}/message/${encodeURIComponent(messageId)}`)
              }
              testID="tool-full-view-open"
            />
          )}
        </Header>
        {tool.name === 'generate_image' && tool.state === 'running' && <ImageGenerationPlaceholder />}
        {tool.state === 'completed' && answersWithInterface(tool) && (
          <Resources tool={tool} sessionId={sessionId} messageId={messageId} />
        )}
        {isOpen && (
          <ToolCardContext value={disclosureKey}>
            <ToolCardBody
              tool={tool}
              metadata={metadata}
              messages={messages}
              sessionId={sessionId}
              hasError={hasError}
              viewShowsError={viewShowsError}
            />
          </ToolCardContext>
        )}
        {showsAnswer && !!sessionId && (
          <View style={styles.footer}>
            <PermissionFooter
              permission={permission}
              sessionId={sessionId}
              toolName={tool.name}
              toolInput={tool.input}
            />
          </View>
        )}
      </View>
      <View style={styles.tip}>
        {!!shown.tip && (
          <Text numberOfLines={1} style={styles.tipText}>
            {shown.tip}
          </Text>
        )}
      </View>
    </>
  );
}

/** Whether the card is open: as the user chose for this call, or else by default. */
function useDisclosure(key: string | undefined, openByDefault: boolean): [boolean, () => void] {
  const read = () => ({ key, openByDefault, isExpanded: getToolCardExpanded(key, openByDefault) });
  const [disclosure, setDisclosure] = useState(read);
  const isCurrent = disclosure.key === key && disclosure.openByDefault === openByDefault;
  const current = isCurrent ? disclosure : read();
  if (!isCurrent) setDisclosure(current);
  const toggle = () => {
    const isExpanded = !current.isExpanded;
    rememberToolCardExpanded(key, isExpanded);
    setDisclosure({ ...current, isExpanded });
  };
  return [current.isExpanded, toggle];
}

type HeaderProps = {
  tool: ToolCall;
  shown: ToolCardPresentation;
  isOpen: boolean;
  onPress: () => void;
  children: ReactNode;
};

/**
 * The whole header can be pressed. Its buttons lie beside the pressable area, since screen readers would not find them
 * inside.
 */
function Header({ tool, shown, isOpen, onPress, children }: HeaderProps) {
  const { text, textSecondary, warning } = useUnistyles().theme.colors;
  const { title, status, subtitle, icon, isMcp, ending, isMinimal } = shown;
  return (
    <View style={styles.header}>
      <PlainPressable
        aria-label={[title, status, subtitle].filter(Boolean).join(' ')}
        aria-expanded={isMinimal ? undefined : isOpen}
        aria-busy={tool.state === 'running' && tool.permission?.status !== 'pending'}
        onPress={onPress}
        feedback={isMinimal ? 'dim' : 'fill'}
        style={styles.pressed}
        testID="tool-header"
      />
      <View style={styles.icon}>
        {icon?.(18, text) ?? (
          <Icon
            name={isMcp ? 'extension-puzzle-outline' : 'construct-outline'}
            size={18}
            color={textSecondary}
          />
        )}
      </View>
      <View aria-hidden style={styles.words}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
          {!!status && <Text style={styles.status}> {status}</Text>}
        </Text>
        {!!subtitle && (
          <Text numberOfLines={1} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
      </View>
      {children}
      {ending && (
        <View
          role="img"
          aria-label={t(ending === 'failed' ? 'i18nWobba.failed' : 'i18nWobba.notApproved')}
          style={styles.untouched}
        >
          <Icon
            name={ending === 'failed' ? 'alert-circle-outline' : 'remove-circle-outline'}
            size={20}
            color={ending === 'failed' ? warning : textSecondary}
          />
        </View>
      )}
      {!isMinimal && (
        <View style={styles.untouched}>
          <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={16} color={textSecondary} />
        </View>
      )}
    </View>
  );
}

/** Moves the running command to the background, so that the agent goes on. The call itself then shows the outcome. */
function BackgroundButton({ sessionId, callId }: { sessionId: string; callId: string | undefined }) {
  const [isSent, setIsSent] = useState(false);
  const { run, busy } = useAction();
  const send = () => {
    if (!callId) return;
    const failureTitle = t('toolView.backgroundFailed');
    void run(() => sessionSendToBackground(sessionId, callId), {
      failureTitle,
      onDone: () => setIsSent(true),
    });
  };
  return (
    <IconButton
      icon="arrow-redo-outline"
      label={t('toolView.toBackground')}
      size={18}
      disabled={isSent || busy}
      onPress={send}
      testID="tool-to-background"
    />
  );
}

type ResourcesProps = { tool: ToolCall; sessionId: string | undefined; messageId: string | undefined };

/** The user interface that the tool returned. */
function Resources({ tool, sessionId, messageId }: ResourcesProps) {
  const blocks = extractMcpUiResourceBlocks(tool.result);
  if (blocks.length === 0) return null;
  const actions: InlineUiActions = {
    author: 'tool',
    server: mcpServerOf(tool.name) ?? undefined,
    sessionId,
    messageId,
    // A failure shows at the message's own bubble.
    onSend: sessionId ? (text) => void sync.sendMessage(sessionId, text).catch(() => {}) : undefined,
    onOpenUrl: (url) => {
      const opened = isTauri() ? openCefBrowserPane(url, sessionId) : openExternalUrl(url);
      opened.catch(() => {});
    },
  };
  return (
    <View style={styles.resources}>
      {blocks.map((source, place) => (
        <ErrorBoundary key={place} content={source} fallback={null}>
          <McpUiResourceBlock source={source} actions={actions} />
        </ErrorBoundary>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: touchSize(ui.control.default),
    paddingHorizontal: TOOL_BODY_INSET,
    paddingVertical: ui.space[2],
  },
  pressed: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, borderRadius: ui.radius.card },
  icon: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  words: { flex: 1, minWidth: 0, pointerEvents: 'none' },
  untouched: { pointerEvents: 'none' },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  status: {
    ...ui.type.label,
    ...Typography.default(),
    fontWeight: FontWeights.regular,
    opacity: 0.3,
  },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
  resources: { gap: ui.space[2], paddingHorizontal: TOOL_BODY_INSET, paddingBottom: ui.space[3] },
  footer: { paddingHorizontal: TOOL_BODY_INSET, paddingBottom: ui.space[3] },
  tip: { height: TOOL_CARD_TIP_ROW_HEIGHT, padding: ui.space[1] },
  tipText: {
    ...ui.type.caption,
    ...Typography.default('italic'),
    lineHeight: TOOL_CARD_TIP_LINE_HEIGHT,
    opacity: 0.7,
    color: theme.colors.textSecondary,
  },
}));
