/** Connects the composer with its conversation: its content, sending, answering and stopping. */
import { use, useEffect, useEffectEvent, useRef } from 'react';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { useIsCompactDisplay } from '@/components/chat/displayMode';
import { AgentInput } from '@/components/composer/AgentInput';
import type { AgentInputHandle } from '@/components/composer/agentInputTypes';
import { getSuggestions } from '@/components/composer/getSuggestions';
import { useAnsweringView } from '@/components/decisions/answeringView';
import { useInlineChoiceComposerStore } from '@/components/decisions/inlineChoiceComposerStore';
import { useComposer } from '@/components/drafts/composerStore';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { useIsOutOfReach } from '@/hooks/useOutage';
import { BesidePanelContext, useScreenInFront } from '@/hooks/useScreenActive';
import { Modal } from '@/modal';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { useCanDictate } from '@/realtime/useCanDictate';
import type { ModelList } from '@/sync/ops/models';
import { sessionAbort } from '@/sync/ops/sessionLifecycle';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { useSessionOutbox } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';
import { isEditing } from '@/sync/submissions/transcriptEdits';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';
import { SessionToolbar } from '../controls/SessionToolbar';
import { useComposerStatus } from '../controls/useComposerStatus';
import type { SessionControls } from '../controls/useSessionControls';
import { useWobbaCall } from '../header/useWobbaCall';
import { withChosenPrompt } from '../withChosenPrompt';
import { ActiveSkillChips, PromptSuggestionChips } from './ComposerChips';
import { composerContentProps } from './composerContentProps';
import { pressMic } from './composerDictation';
import { useClearCommand } from './useClearCommand';
import { useComposerActions } from './useComposerActions';
import { useComposerGoal } from './useComposerGoal';
import { useComposerPickers } from './useComposerPickers';
import { useImageSupport } from './useImageSupport';
import { useMachineSkills } from './useMachineSkills';
import { useReplyTarget } from './useReplyTarget';

const NO_PROMPTS: readonly string[] = [];

export function ConversationComposer({
  session,
  models,
  controls,
  wobbaName,
  readOnlyReason,
  topObstruction,
  onFilesOver,
}: {
  session: Session;
  models: ModelList;
  controls: SessionControls;
  wobbaName: string | undefined;
  readOnlyReason: string | undefined;
  /** The height of whatever covers the top of the conversation. */
  topObstruction: number;
  onFilesOver: (over: boolean) => void;
}) {
  const { id: sessionId, metadata, promptSuggestions = NO_PROMPTS } = session;
  const machineId = metadata?.machineId;
  const input = useRef<AgentInputHandle>(null);
  const { composer, content } = useComposer(sessionId);
  useReplyTarget(composer, machineId, () => input.current?.focus());
  useFocusOnOpening(sessionId, input);
  const isThisComputer = useLocalMachineId() === machineId;
  const imageSupport = useImageSupport(composer, models, metadata);
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const connectionStatus = useComposerStatus(session, isCompact);
  const queuedMessages = useSessionOutbox(sessionId);
  const isOutOfReach = useIsOutOfReach(machineId);
  const answering = useAnsweringView(sessionId);
  const clearCommand = useClearCommand(composer, machineId, !!readOnlyReason);
  const runtimeState = useStorage((state) => {
    const session = state.sessions.get(sessionId);
    return session && resolveSessionRuntimeState(session).state;
  });
  const isAgentWorking = runtimeState === 'thinking' || runtimeState === 'compressing';
  const waitsForPermission = runtimeState === 'permission_required';
  const call = useWobbaCall(sessionId);
  const canDictate = useCanDictate();
  const isPersona = !!useWobbaForMainThread(sessionId);
  const isInDock = useDecisionDockSync() && isPersona;
  const goal = useComposerGoal(composer, content.goalMode, {
    machineId,
    isWorking: isAgentWorking,
    waitsForPermission,
  });
  const composerActions = useComposerActions(isThisComputer ? (machineId ?? null) : null, metadata?.path);
  const skills = useMachineSkills(composer, machineId);
  const pickers = useComposerPickers({ machineId, workdir: metadata?.path, skills });

  const choosePrompt = (prompt: string) => {
    composer.write(withChosenPrompt(prompt, composer.content().text, promptSuggestions));
    input.current?.focus();
  };

  const editQueued = async (id: string) => {
    await composer.editQueued(id);
    input.current?.focus();
  };

  const abort = async () => {
    try {
      await sessionAbort(sessionId);
    } catch (error) {
      Modal.alert(t('common.error'), failureText(error));
      throw error;
    }
  };

  return (
    <>
      {!waitsForPermission && !readOnlyReason && (
        <PromptSuggestionChips prompts={promptSuggestions} onChoose={choosePrompt} />
      )}
      <ActiveSkillChips skills={content.skills} onRemove={composer.removeSkill} />
      <AgentInput
        ref={input}
        sessionId={sessionId}
        metadata={metadata}
        currentPath={metadata?.path}
        wobbaIm={isCompact}
        decisionDockSessionId={isInDock ? sessionId : null}
        connectionStatus={connectionStatus}
        topObstruction={topObstruction}
        content={{
          ...composerContentProps(composer, content),
          ...imageSupport,
          placeholder: readOnlyReason ?? t('session.inputPlaceholder'),
          onFilesOver,
          attachmentsUseLocalPaths: isTauri() && isThisComputer,
          answeringQuestion: answering?.question,
          answeringMeaning: answering?.meaning,
          answeringFailure: answering?.target.failure,
          onCancelAnswering: () => useInlineChoiceComposerStore.getState().stopAnswering(sessionId),
        }}
        sending={{
          onSend: clearCommand.send,
          refusal: readOnlyReason,
          onSteerSend: composer.steerSend,
          queuedMessages,
          onEditQueued: editQueued,
          onDeleteQueued: composer.deleteQueued,
          onSteerQueued: readOnlyReason || isOutOfReach ? undefined : composer.steerQueued,
          showAbortButton: (isAgentWorking || waitsForPermission) && !readOnlyReason,
          onAbort: abort,
          onMicPress: canDictate && !readOnlyReason ? (cursor) => pressMic(composer, cursor) : undefined,
        }}
        suggestions={{
          autocompleteSuggestions: (query) => getSuggestions(sessionId, query),
          slashSkills: skills.skills,
          onSkillSelect: skills.activateSkill,
          onClear: clearCommand.clear,
        }}
        agent={controls.composer}
        plusMenu={{ ...pickers, composerActions, onWobbaCall: call ?? undefined }}
        goal={goal}
      />
      {!isCompact && !readOnlyReason && <SessionToolbar {...controls.toolbar} />}
    </>
  );
}

/**
 * Focuses the text field when a conversation opens, and when the user starts to answer a card. Phones don't focus it at
 * the start, since the keyboard would cover the messages.
 */
function useFocusOnOpening(sessionId: string, input: { current: AgentInputHandle | null }): void {
  // A page below this one may show the same conversation.
  const isInFront = useScreenInFront();
  const isBesidePanel = use(BesidePanelContext);
  const leftKey = useRef<string>(undefined);
  const takeFocus = useEffectEvent(() => {
    // Who comes back by keyboard goes on at the control that led away, unless a prompt has been prepared meanwhile.
    const isReturn = leftKey.current === focusKey(sessionId) && lastInputModality() === 'keyboard';
    // An open panel beside the conversation gets the focus back instead, and so does an editor in it.
    if (!isDesktopWeb() || isReturn || isBesidePanel || isEditing(sessionId)) return;
    // The conversation may take long to load, and the user may search in the sidebar meanwhile.
    if (!document.activeElement?.matches('input:not(main *)')) input.current?.focus();
  });
  useEffect(() => {
    if (!isInFront) return;
    takeFocus();
    const unsubscribe = useInlineChoiceComposerStore.subscribe(({ focusTick }, before) => {
      if (focusTick.get(sessionId) !== before.focusTick.get(sessionId)) input.current?.focus();
    });
    return () => {
      unsubscribe();
      leftKey.current = focusKey(sessionId);
    };
  }, [sessionId, isInFront, input]);
}

/** Changes with the conversation, and with each prompt that is prepared in it. */
const focusKey = (sessionId: string) =>
  `${sessionId} ${useInlineChoiceComposerStore.getState().focusTick.get(sessionId)}`;
