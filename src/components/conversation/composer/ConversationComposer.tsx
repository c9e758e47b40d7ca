/** Ties the composer to its conversation: what it holds and answers, sending and stopping. */
import { use, useEffect, useEffectEvent, useRef } from 'react';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { AgentInput } from '@/components/composer/AgentInput';
import type { AgentInputHandle } from '@/components/composer/agentInputTypes';
import { getSuggestions } from '@/components/composer/getSuggestions';
import { useAnsweringView } from '@/components/decisions/answeringView';
import { useInlineChoiceComposerStore } from '@/components/decisions/inlineChoiceComposerStore';
import { BesidePanelContext, useScreenInFront } from '@/hooks/useScreenActive';
import { Modal } from '@/modal';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { useCanDictate } from '@/realtime/useCanDictate';
import { sessionAbort } from '@/sync/ops/sessionLifecycle';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { useSessionOutbox } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';
import { SessionToolbar } from '../controls/SessionToolbar';
import { useComposerStatus } from '../controls/useComposerStatus';
import type { SessionControls } from '../controls/useSessionControls';
import type { SessionModels } from '../controls/useSessionModels';
import { useWobbaCall } from '../header/useWobbaCall';
import { withChosenPrompt } from '../newSessionSuggestions';
import { PreparedPromptNote } from '../prompts/PreparedPromptNote';
import { ActiveSkillChips, PromptSuggestionChips } from './ComposerChips';
import { composerContentProps } from './composerContentProps';
import { pressMic } from './composerDictation';
import { useComposer } from './composerStore';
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
  models: SessionModels;
  controls: SessionControls;
  wobbaName: string | undefined;
  readOnlyReason: string | undefined;
  /** Height of what lies over the top of the conversation. */
  topObstruction: number;
  onFilesOver: (over: boolean) => void;
}) {
  const { id: sessionId, metadata, promptSuggestions = NO_PROMPTS } = session;
  const machineId = metadata?.machineId;
  const input = useRef<AgentInputHandle>(null);
  const { composer, held } = useComposer(sessionId);
  useReplyTarget(composer, machineId, () => input.current?.focus());
  useFocusOnOpening(sessionId, input);
  const isThisComputer = useLocalMachineId() === machineId;
  const imageSupport = useImageSupport(composer, models, metadata);
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const connectionStatus = useComposerStatus(session);
  const queuedMessages = useSessionOutbox(sessionId);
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
  const goal = useComposerGoal(composer, held.goalMode, {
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
      <PreparedPromptNote composer={composer} draft={held.text} />
      <ActiveSkillChips skills={held.skills} onRemove={composer.removeSkill} />
      <AgentInput
        ref={input}
        sessionId={sessionId}
        metadata={metadata}
        currentPath={metadata?.path}
        wobbaIm={isCompact}
        {...composerContentProps(composer, held)}
        placeholder={readOnlyReason ?? t('session.inputPlaceholder')}
        isSendDisabled={!!readOnlyReason}
        onSend={clearCommand.send}
        onSteerSend={composer.steerSend}
        queuedMessages={queuedMessages}
        onEditQueued={editQueued}
        onDeleteQueued={composer.deleteQueued}
        onSteerQueued={composer.steerQueued}
        showAbortButton={(isAgentWorking || waitsForPermission) && !readOnlyReason}
        onAbort={abort}
        {...imageSupport}
        {...controls.composer}
        connectionStatus={connectionStatus}
        onFilesOver={onFilesOver}
        attachmentsUseLocalPaths={isTauri() && isThisComputer}
        decisionDockSessionId={isInDock ? sessionId : null}
        onWobbaCall={call ?? undefined}
        composerActions={composerActions}
        {...goal}
        answeringQuestion={answering?.question}
        answeringMeaning={answering?.meaning}
        onCancelAnswering={() => useInlineChoiceComposerStore.getState().stopAnswering(sessionId)}
        autocompleteSuggestions={(query) => getSuggestions(sessionId, query)}
        slashSkills={skills.skills}
        onSkillSelect={skills.activateSkill}
        {...pickers}
        onMicPress={canDictate && !readOnlyReason ? (cursor) => pressMic(composer, cursor) : undefined}
        topObstruction={topObstruction}
        onClear={clearCommand.clear}
      />
      {!isCompact && !readOnlyReason && <SessionToolbar {...controls.toolbar} />}
    </>
  );
}

/** Also when the user begins to answer a card. On phones the keyboard would cover what there is to read. */
function useFocusOnOpening(sessionId: string, input: { current: AgentInputHandle | null }): void {
  // A page beneath may show the same conversation.
  const isInFront = useScreenInFront();
  const isBesidePanel = use(BesidePanelContext);
  const takeFocus = useEffectEvent(() => {
    // What lay over the panel gives the focus back to it.
    if (isDesktopWeb() && !isBesidePanel) input.current?.focus();
  });
  useEffect(() => {
    if (!isInFront) return;
    takeFocus();
    return useInlineChoiceComposerStore.subscribe(({ focusTick }, before) => {
      if (focusTick.get(sessionId) !== before.focusTick.get(sessionId)) input.current?.focus();
    });
  }, [sessionId, isInFront, input]);
}
