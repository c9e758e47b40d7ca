/**
 * The composer at the foot of a conversation. The screen owns the message and the actions; the composer itself only
 * keeps state of its view, such as the cursor, open menus and a stop that is under way.
 */
import { useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useHandoffCardSync } from '@/attention/useCardSync';
import { AnsweringCapsule, answeringLabel, ReplyCapsule } from '@/components/chat/ReplyCapsule';
import { useWaitsForUser } from '@/components/decisions/useWaitsForUser';
import { touchGap } from '@/components/ui/hitArea';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import {
  type InputKeyEvent,
  MultiTextInput,
  type MultiTextInputHandle,
} from '@/components/ui/MultiTextInput';
import { afterFirstScreen, onDemand } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { useBriefly } from '@/hooks/useBriefly';
import { useIsLowWindow } from '@/hooks/useDeviceClass';
import { announce } from '@/platform/announce';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { viewElement } from '@/platform/viewElement';
import { stopDictationForSend } from '@/realtime/RealtimeSession';
import { attachmentsInFlight, attachmentsSendable } from '@/sync/attachments/composerAttachments';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { AgentInputPanel, ComposerImageStrip } from './AgentInputPanel';
import type { AgentInputProps, AgentProps, GoalProps, SuggestionProps } from './agentInputTypes';
import { ComposerAttachmentBar } from './ComposerAttachmentBar';
import { ComposerChips } from './ComposerChips';
import { ComposerIconButton } from './ComposerControlButton';
import { ComposerMicButton } from './ComposerMicButton';
import { ComposerSendButton } from './ComposerSendButton';
import { ComposerStatusRow, MachinePathBox } from './ComposerStatusRow';
import { composerControl } from './composerControl';
import { composerKeyAction } from './composerKeys';
import { composerModel } from './composerModel';
import { DictationInputLock } from './DictationInputLock';
import { FileDropTarget } from './FileDropTarget';
import { GoalToolbarButton } from './goal/GoalToolbarButton';
import { QueuedMessagesPanel } from './QueuedMessagesPanel';
import { RemovableChip } from './RemovableChip';
import { buildSlashCommands, type SlashEntry } from './slashCommands';
import { UserComposerStrip } from './UserComposerStrip';
import { useComposerAbort } from './useComposerAbort';
import { useComposerMedia } from './useComposerMedia';
import { useComposerMenus } from './useComposerMenus';
import { useComposerVoice } from './useComposerVoice';
import { useDictationSend } from './useDictationSend';
import { useManualCompact } from './useManualCompact';
import { usePermissionModeKey } from './usePermissionModeKey';
import { WobbaVoiceButton } from './WobbaVoiceButton';
import { composerAutocompletePrefixes, wobbaSendSlot } from './wobbaComposer';

const GoalStatusLine = onDemand(async () => (await import('./goal/GoalStatusLine')).GoalStatusLine);

// Nobody opens a menu before the first screen shows.
const AgentPlusMenu = afterFirstScreen(async () => (await import('./AgentPlusMenu')).AgentPlusMenu);
const ComposerMenus = afterFirstScreen(async () => (await import('./ComposerMenus')).ComposerMenus);

const REFUSAL_MS = 4_000;
const FIELD_PADDING = 8;
const MAX_HEIGHT = 120;
/** In a low window, the conversation needs the room. */
const LOW = { fieldPadding: 4, maxHeight: 56 };
const ignore = () => {};
const NO_COMMANDS: readonly SlashEntry[] = [];
/**
 * A constant, since the React compiler assumes that an object created while rendering may change later, and would
 * memoize nothing that depends on it.
 */
const NONE: SuggestionProps & AgentProps & GoalProps = {};

export function AgentInput(props: AgentInputProps) {
  const { ref, sessionId, metadata, currentPath, wobbaIm = false, connectionStatus, topObstruction } = props;
  const { content, sending, suggestions = NONE, agent = NONE, goal: goalMode = NONE } = props;
  // Callbacks are destructured first: the compiler treats a call through their group as a dependency on the whole
  // group.
  const {
    value,
    onChangeText,
    pendingImages = [],
    pendingAttachments = [],
    onRemoveImage,
    replyTo,
  } = content;
  const { onSend, onSteerSend, refusal, queuedMessages = [] } = sending;
  const { onAbort, showAbortButton = false, onMicPress } = sending;
  const { permissionMode, onPermissionModeChange } = agent;
  const { goal, goalModeActive, onGoalAction, onGoalModeClick, onGoalModeClose } = goalMode;
  const input = useRef<MultiTextInputHandle>(null);
  const column = useRef<View>(null);
  const { isCompact } = useContentWidth();
  const isLow = useIsLowWindow();
  const fieldPadding = isLow ? LOW.fieldPadding : FIELD_PADDING;
  const enterToSend = useSetting('agentInputEnterToSend');
  const [isPlusMenuOpen, setPlusMenuOpen] = useState(false);
  const { isAborting, abort } = useComposerAbort(onAbort, showAbortButton);
  const media = useComposerMedia(content, sessionId);
  const compaction = useManualCompact(sessionId);
  const voice = useComposerVoice(sessionId, wobbaIm);
  const takesFiles = media.canImage || media.canAttach;
  // Loads the handoff cards of this conversation. The dock refreshes its own.
  useHandoffCardSync(metadata?.machineId, !!sessionId && !props.decisionDockSessionId);
  useImperativeHandle(ref, () => ({
    setTextAndSelection: (text, selection) => input.current?.setTextAndSelection(text, selection),
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
  }));

  // Images that also exist as files show among the files.
  const unpairedImages = pendingImages.filter(({ id }) => !pendingAttachments.some((file) => file.id === id));
  const removeUnpairedImage = (index: number) => {
    const image = unpairedImages[index];
    if (image) onRemoveImage?.(pendingImages.indexOf(image));
  };
  const hasContent = value.trim() !== '' || pendingImages.length + pendingAttachments.length > 0;
  // A message can't be sent while a transfer is running or has failed, since it would lack that file.
  const isBusy = !!content.isSending || media.isReading || attachmentsInFlight(pendingAttachments);
  const canSend = hasContent && !refusal && !isBusy && attachmentsSendable(pendingAttachments);
  const canAbort = showAbortButton && !!onAbort;
  const model = composerModel(agent, metadata);
  const controlsGoal = !wobbaIm && !!goalMode.goalControlSupported;

  const [shownRefusal, showRefusal] = useBriefly<string>(REFUSAL_MS);
  /** The field itself only says why while it is empty. */
  const explain = () => {
    if (!refusal) return;
    showRefusal(refusal);
    announce(refusal);
  };
  const send = useDictationSend(
    voice.isBlocked,
    async () => !!sessionId && stopDictationForSend(sessionId),
    () => {
      if (canSend) onSend();
      else if (hasContent) explain();
    },
  );
  const stop = () => {
    // The focus would be lost with the button, which disappears.
    if (isDesktopWeb()) input.current?.focus();
    void abort();
  };

  const menus = useComposerMenus({
    value,
    input,
    prefixes: suggestions.autocompletePrefixes ?? composerAutocompletePrefixes(wobbaIm),
    source: suggestions.autocompleteSuggestions,
    commands: wobbaIm
      ? NO_COMMANDS
      : commandsOf({ sending, suggestions, agent, goal: goalMode }, compaction.compact),
  });

  // A chat with a persona doesn't show the mode, and a hidden permission mode must not change.
  const modeKey = usePermissionModeKey(permissionMode, wobbaIm ? undefined : onPermissionModeChange);
  const waitsForUser = useWaitsForUser(sessionId ?? '');

  const pressKey = (event: InputKeyEvent): boolean => {
    const action = composerKeyAction(event, {
      dictationBlocked: voice.isBlocked,
      menuOpen: menus.isOpen && !isPlusMenuOpen,
      canAbort: canAbort && !isAborting,
      isDesktop: isDesktopWeb(),
      enterToSend,
      isAgentWorking: showAbortButton,
      hasContent,
    });
    switch (action) {
      case 'previousEntry':
        menus.move(-1);
        break;
      case 'nextEntry':
        menus.move(1);
        break;
      case 'chooseEntry':
        menus.choose();
        break;
      case 'closeMenu':
        menus.dismiss();
        break;
      case 'abort':
        stop();
        break;
      case 'send':
        send();
        break;
      case 'steer':
        if (refusal) explain();
        else if (!hasContent || canSend) onSteerSend?.();
        break;
      case 'cyclePermissionMode':
        if (!waitsForUser) return modeKey.press();
        // On its way to the request, whose rights it must not decide, the focus skips the composer's own controls.
        startFocusAt(viewElement(column.current));
        return false;
    }
    return action !== null;
  };

  // A ref, so that the button doesn't render again at every key.
  const cursor = useRef(menus.cursor);
  useLayoutEffect(() => {
    cursor.current = menus.cursor;
  });
  const pressMic = () => void onMicPress?.(cursor.current);

  const closePlusMenu = () => {
    setPlusMenuOpen(false);
    if (isDesktopWeb()) input.current?.focus();
  };

  return (
    <View
      ref={column}
      style={[
        contentColumnStyle('reading'),
        styles.column,
        { paddingHorizontal: isCompact ? ui.space[2] : ui.space[4] },
        (isPlusMenuOpen || menus.isOpen) && styles.raised,
        queuedMessages.length > 0 && styles.givingWay,
        isLow && styles.lowColumn,
      ]}
    >
      {!isPlusMenuOpen && <ComposerMenus menus={menus} topObstruction={topObstruction} />}
      {compaction.message && (
        <Text accessibilityLiveRegion="polite" style={styles.feedback} testID="compact-feedback">
          {compaction.message}
        </Text>
      )}
      {modeKey.notice && (
        <Text accessibilityLiveRegion="polite" style={styles.feedback} testID="permission-mode-notice">
          {modeKey.notice}
        </Text>
      )}
      {refusal && shownRefusal && (
        <Text style={styles.feedback} testID="composer-refusal">
          {shownRefusal}
        </Text>
      )}
      {!wobbaIm && (connectionStatus || permissionMode) && (
        <ComposerStatusRow
          sessionId={sessionId}
          status={connectionStatus}
          quota={model.quota && { ...model.quota, onSwitchModel: agent.onModelPress }}
          effort={agent.runtimeEffort}
          isFast={!!agent.fastMode && !!agent.fastModeSupported}
        />
      )}
      {!wobbaIm && (
        <MachinePathBox
          machineName={props.machineName}
          onMachineClick={props.onMachineClick}
          currentPath={currentPath}
          onPathClick={props.onPathClick}
        />
      )}
      {!wobbaIm && sessionId && (
        <UserComposerStrip
          sessionId={sessionId}
          machineId={metadata?.machineId ?? null}
          workdir={currentPath ?? undefined}
        />
      )}
      <AgentInputPanel
        onPressBeside={() => {
          input.current?.focus();
          modeKey.noteUse();
        }}
        mayShrink={queuedMessages.length > 0}
        above={
          <>
            {voice.showsStatusBar && <VoiceAssistantStatusBar variant="sidebar" style={styles.voiceBar} />}
            {queuedMessages.length > 0 && (
              <QueuedMessagesPanel
                messages={queuedMessages}
                onEdit={sending.onEditQueued ?? ignore}
                onDelete={sending.onDeleteQueued ?? ignore}
                onSteer={sending.onSteerQueued}
              />
            )}
          </>
        }
      >
        {content.answeringQuestion && (
          <AnsweringCapsule
            question={content.answeringQuestion}
            meaning={content.answeringMeaning}
            failure={content.answeringFailure}
            onCancel={content.onCancelAnswering ?? ignore}
          />
        )}
        {replyTo && <ReplyCapsule excerpt={replyTo.excerpt} onCancel={content.onCancelReply ?? ignore} />}
        <ComposerAttachmentBar
          attachments={pendingAttachments}
          onRemove={content.onRemoveAttachment}
          onRetry={content.onRetryAttachment}
        />
        {unpairedImages.length > 0 && (
          <ComposerImageStrip images={unpairedImages} onRemove={onRemoveImage && removeUnpairedImage} />
        )}
        {controlsGoal && goal && onGoalAction && (
          <GoalStatusLine
            goal={goal}
            machineId={metadata?.machineId}
            onGoalAction={onGoalAction}
            onGoalModeClose={onGoalModeClose}
          />
        )}
        <View
          onPointerUp={modeKey.noteUse}
          style={[
            styles.inputRow,
            isLow ? styles.lowInputRow : { minHeight: props.minHeight ?? ui.control.default },
          ]}
        >
          {!wobbaIm && goalModeActive && !controlsGoal && (
            <RemovableChip
              icon="flag-outline"
              label={t('i18nSession.goalMode')}
              onRemove={() => (onGoalModeClose ?? onGoalModeClick)?.()}
            />
          )}
          <DictationInputLock
            busy={voice.isBlocked}
            recording={voice.phase === 'recording'}
            active={voice.isInFront}
            sessionId={sessionId}
            inputRef={input}
            onStop={() => onMicPress?.(null)}
            style={styles.field}
          >
            {(editable) => (
              <MultiTextInput
                ref={input}
                value={value}
                onChangeText={(text) => {
                  modeKey.noteUse();
                  onChangeText(text);
                }}
                placeholder={content.placeholder}
                accessibilityLabel={
                  content.answeringQuestion
                    ? answeringLabel(content.answeringQuestion, content.answeringMeaning)
                    : t('session.inputPlaceholder')
                }
                maxHeight={isLow ? LOW.maxHeight : MAX_HEIGHT}
                paddingTop={fieldPadding}
                paddingBottom={fieldPadding}
                paddingLeft={FIELD_PADDING}
                paddingRight={FIELD_PADDING}
                onKeyPress={pressKey}
                onPasteFiles={takesFiles ? media.addFiles : undefined}
                {...menus.inputRole}
                {...menus.listeners}
                onBlur={() => {
                  modeKey.noteBlur();
                  menus.listeners.onBlur();
                }}
                editable={editable}
                testID="chat-composer"
              />
            )}
          </DictationInputLock>
        </View>
        <View style={[styles.bar, isLow && styles.lowBar]} testID="composer-bottom-bar">
          <AgentPlusMenu isOpen={isPlusMenuOpen} onClose={closePlusMenu} composer={props} media={media} />
          <View style={styles.left}>
            <ComposerIconButton
              accessibilityLabel={t('i18nSession.addToMessage')}
              icon={wobbaIm ? 'add-circle-outline' : 'add'}
              onPress={() => setPlusMenuOpen(!isPlusMenuOpen)}
              testID="composer-plus-button"
            />
            {controlsGoal && (goalModeActive || goal) && <GoalToolbarButton {...goalMode} />}
            <ComposerChips agent={agent} model={model} wobbaIm={wobbaIm} />
          </View>
          <View style={styles.right}>
            {onMicPress &&
              (wobbaIm ? (
                <WobbaVoiceButton sessionId={sessionId} onPress={pressMic} />
              ) : (
                <ComposerMicButton phase={voice.phase} onPress={pressMic} />
              ))}
            {voice.isBlocked ? (
              <View style={composerControl.iconButton} />
            ) : (
              <ComposerSendButton
                slot={wobbaSendSlot({ hasContent, canAbort })}
                canSend={canSend}
                isBusy={isBusy}
                isAborting={isAborting}
                onSend={send}
                onAbort={stop}
                stopSize={wobbaIm ? 16 : 18}
              />
            )}
          </View>
        </View>
        {takesFiles && (
          <FileDropTarget
            onDropFiles={media.addFiles}
            onDropPaths={media.addPaths}
            onFilesOver={content.onFilesOver}
          />
        )}
      </AgentInputPanel>
    </View>
  );
}

/** Lets the browser move the focus from an element that is no tab stop itself. */
function startFocusAt(element: HTMLElement | null): void {
  if (!element) return;
  element.tabIndex = -1;
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  element.focus({ preventScroll: true });
}

/** The commands that "/" offers. */
function commandsOf(
  {
    sending,
    suggestions,
    agent,
    goal,
  }: Required<Pick<AgentInputProps, 'sending' | 'suggestions' | 'agent' | 'goal'>>,
  onCompact: (() => void) | undefined,
): SlashEntry[] {
  const { onAbort, showAbortButton } = sending;
  const { onPermissionModeChange } = agent;
  return buildSlashCommands({
    skills: suggestions.slashSkills,
    onSkillSelect: suggestions.onSkillSelect,
    actions: {
      onModel: agent.onModelPress,
      onReasoning: agent.onEffortPress,
      onPlan: onPermissionModeChange && (() => onPermissionModeChange('plan')),
      onGoal: goal.onGoalModeClick,
      onCompact,
      onMcp: agent.onMcpClick,
      onClear: suggestions.onClear,
      // Errors are only shown by the composer's own stop button.
      onStop: showAbortButton && onAbort ? () => void onAbort().catch(() => {}) : undefined,
    },
  });
}

const styles = StyleSheet.create((theme) => ({
  column: { paddingTop: ui.space[1], paddingBottom: ui.space[3] },
  // The open menu must cover the transcript.
  raised: { zIndex: 10 },
  // The composer may shrink only while it has a list of queued messages.
  givingWay: { flexShrink: 1, minHeight: 0, justifyContent: 'flex-end' },
  inputRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    paddingTop: ui.space[2],
  },
  field: { flex: 1, minWidth: 0 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[2],
    padding: ui.space[2],
  },
  lowColumn: { paddingTop: 0, paddingBottom: ui.space[1] },
  lowInputRow: { paddingTop: 0 },
  lowBar: { paddingVertical: 0, paddingBottom: ui.space[1] },
  left: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: touchGap(ui.control.compact, ui.space[1]),
    minWidth: 0,
  },
  right: { flexDirection: 'row', alignItems: 'center', gap: touchGap(ui.control.compact, ui.space[2]) },
  feedback: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[1],
    color: theme.colors.textSecondary,
  },
  voiceBar: { borderTopLeftRadius: ui.radius.card - 1, borderTopRightRadius: ui.radius.card - 1 },
}));
