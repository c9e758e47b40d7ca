/** Ties the composer to its conversation: what it holds and answers, sending and stopping. */
import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { AgentInput } from '@/components/composer/AgentInput';
import type { AgentInputHandle } from '@/components/composer/agentInputTypes';
import { getSuggestions } from '@/components/composer/getSuggestions';
import { useAnsweringView } from '@/components/decisions/answeringView';
import { useInlineChoiceComposerStore } from '@/components/decisions/inlineChoiceComposerStore';
import { LAYOUT_HEADER_HEIGHT } from '@/components/ui/layout/computeLayout';
import { Modal } from '@/modal';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { hapticsLight } from '@/platform/haptics';
import { sessionAbort } from '@/sync/ops/sessionLifecycle';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { useSessionOutbox } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';
import { useComposerStatus } from '../controls/useComposerStatus';
import { useSessionGoalControl } from '../controls/useSessionGoalControl';
import { useSessionModelControls } from '../controls/useSessionModelControls';
import { useSessionModels } from '../controls/useSessionModels';
import { ActiveSkillChips } from './ActiveSkillChips';
import { micHandler } from './composerDictation';
import { useComposer } from './composerStore';
import { useClearCommand } from './useClearCommand';
import { useComposerPickers } from './useComposerPickers';
import { useImageSupport } from './useImageSupport';
import { useMachineSkills } from './useMachineSkills';
import { useReplyTarget } from './useReplyTarget';

export function ConversationComposer({
  session,
  wobbaName,
  readOnlyReason,
}: {
  session: Session;
  wobbaName: string | undefined;
  readOnlyReason: string | undefined;
}) {
  const { id: sessionId, metadata } = session;
  const machineId = metadata?.machineId;
  const input = useRef<AgentInputHandle>(null);
  const { composer, held } = useComposer(sessionId, !readOnlyReason);
  useReplyTarget(composer, machineId, () => input.current?.focus());
  useFocusOnOpening(sessionId, input);
  const isThisComputer = useLocalMachineId() === machineId;
  const models = useSessionModels(machineId);
  const imageSupport = useImageSupport(composer, models, metadata);
  const modelControls = useSessionModelControls(session, models);
  const connectionStatus = useComposerStatus(session);
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const queuedMessages = useSessionOutbox(sessionId);
  const answering = useAnsweringView(sessionId);
  const clearCommand = useClearCommand(composer, machineId, !!readOnlyReason);
  const runtimeState = useStorage((state) => {
    const session = state.sessions.get(sessionId);
    return session && resolveSessionRuntimeState(session).state;
  });
  const isAgentWorking = runtimeState === 'thinking' || runtimeState === 'compressing';
  const waitsForPermission = runtimeState === 'permission_required';
  const goalControl = useSessionGoalControl(sessionId, machineId, isAgentWorking);

  const toggleGoalMode = () => {
    if (waitsForPermission) {
      Modal.alert(t('i18nWobba.goalMode'), t('i18nWobba.goalPermissionPending'));
      return;
    }
    hapticsLight();
    composer.setGoalMode(!held.goalMode);
  };

  const skills = useMachineSkills(composer, machineId);
  const pickers = useComposerPickers({ sessionId, machineId, workdir: metadata?.path, skills });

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
      <ActiveSkillChips skills={held.skills} onRemove={composer.removeSkill} />
      <AgentInput
        ref={input}
        sessionId={sessionId}
        metadata={metadata}
        currentPath={metadata?.path}
        wobbaIm={isCompact}
        value={held.text}
        onChangeText={composer.type}
        placeholder={readOnlyReason ?? t('session.inputPlaceholder')}
        isSendDisabled={!!readOnlyReason}
        isSending={held.isSending}
        onSend={clearCommand.send}
        onSteerSend={composer.steerSend}
        queuedMessages={queuedMessages}
        onEditQueued={editQueued}
        onDeleteQueued={composer.deleteQueued}
        onSteerQueued={composer.steerQueued}
        showAbortButton={(isAgentWorking || waitsForPermission) && !readOnlyReason}
        onAbort={abort}
        {...imageSupport}
        {...modelControls}
        connectionStatus={connectionStatus}
        pendingImages={held.images}
        onAddImage={composer.addImage}
        onRemoveImage={composer.removeImage}
        pendingAttachments={held.attachments}
        onRemoveAttachment={composer.removeAttachment}
        onRetryAttachment={composer.retryAttachment}
        attachmentsUseLocalPaths={isTauri() && isThisComputer}
        replyTo={held.replyTo}
        onCancelReply={() => composer.replyTo(null)}
        goalModeActive={held.goalMode}
        onGoalModeClick={toggleGoalMode}
        onGoalModeClose={() => composer.setGoalMode(false)}
        goalControlSupported={goalControl.supported}
        goal={goalControl.goal}
        onGoalAction={goalControl.applyGoalAction}
        answeringQuestion={answering?.question}
        onCancelAnswering={() => useInlineChoiceComposerStore.getState().stopAnswering(sessionId)}
        autocompleteSuggestions={(query) => getSuggestions(sessionId, query)}
        slashSkills={skills.skills}
        onSkillSelect={skills.activateSkill}
        {...pickers}
        onMicPress={readOnlyReason ? undefined : micHandler(composer)}
        topObstruction={LAYOUT_HEADER_HEIGHT}
        onClear={clearCommand.clear}
      />
    </>
  );
}

/** Also when the user begins to answer a card. On phones the keyboard would cover what there is to read. */
function useFocusOnOpening(sessionId: string, input: { current: AgentInputHandle | null }): void {
  // A page beneath may show the same conversation.
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isInFront) return;
    if (isDesktopWeb()) input.current?.focus();
    return useInlineChoiceComposerStore.subscribe(({ focusTick }, before) => {
      if (focusTick.get(sessionId) !== before.focusTick.get(sessionId)) input.current?.focus();
    });
  }, [sessionId, isInFront, input]);
}
