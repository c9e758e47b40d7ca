/** Ties the composer to its conversation: what it holds and answers, sending and stopping. */
import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { AgentInput } from '@/components/composer/AgentInput';
import type { AgentInputHandle } from '@/components/composer/agentInputTypes';
import { getSuggestions } from '@/components/composer/getSuggestions';
import { useAnsweringView } from '@/components/decisions/answeringView';
import { useInlineChoiceComposerStore } from '@/components/decisions/inlineChoiceComposerStore';
import { Modal } from '@/modal';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { hapticsLight } from '@/platform/haptics';
import { sessionAbort } from '@/sync/ops/sessionLifecycle';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { useSessionOutbox } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { useSessionGoalControl } from '../controls/useSessionGoalControl';
import { ActiveSkillChips } from './ActiveSkillChips';
import { useComposer } from './composerStore';
import { useMachineSkills } from './useMachineSkills';
import { useReplyTarget } from './useReplyTarget';

export function ConversationComposer({
  sessionId,
  machineId,
  wobbaName,
  readOnlyReason,
}: {
  sessionId: string;
  machineId: string | undefined;
  wobbaName: string | undefined;
  readOnlyReason: string | undefined;
}) {
  const input = useRef<AgentInputHandle>(null);
  const { composer, held } = useComposer(sessionId, !readOnlyReason);
  useReplyTarget(composer, machineId, () => input.current?.focus());
  useFocusOnOpening(sessionId, input);
  const metadata = useSessionMetadata(sessionId);
  const isCompact = useIsCompactDisplay(sessionId, wobbaName);
  const queuedMessages = useSessionOutbox(sessionId);
  const answering = useAnsweringView(sessionId);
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

  const { skills, activateSkill } = useMachineSkills(composer, machineId);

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
        onSend={composer.send}
        onSteerSend={composer.steerSend}
        queuedMessages={queuedMessages}
        onEditQueued={editQueued}
        onDeleteQueued={composer.deleteQueued}
        onSteerQueued={composer.steerQueued}
        showAbortButton={(isAgentWorking || waitsForPermission) && !readOnlyReason}
        onAbort={abort}
        pendingImages={held.images}
        onAddImage={composer.addImage}
        onRemoveImage={composer.removeImage}
        pendingAttachments={held.attachments}
        onAddAttachment={composer.addAttachment}
        onRemoveAttachment={composer.removeAttachment}
        onRetryAttachment={composer.retryAttachment}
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
        slashSkills={skills}
        onSkillSelect={activateSkill}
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
