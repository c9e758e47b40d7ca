/** Ties the composer to its conversation: the draft, what it replies to or answers, sending and stopping. */
import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { AnsweringCapsule, ReplyCapsule } from '@/components/chat/ReplyCapsule';
import { AgentInput } from '@/components/composer/AgentInput';
import { QueuedMessagesPanel } from '@/components/composer/QueuedMessagesPanel';
import { sendComposed } from '@/components/composer/sendComposed';
import { useDraft } from '@/components/composer/useDraft';
import { useAnsweringView } from '@/components/decisions/answeringView';
import { useInlineChoiceComposerStore } from '@/components/decisions/inlineChoiceComposerStore';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Modal } from '@/modal';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { sessionAbort } from '@/sync/ops/sessionLifecycle';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';
import { useReplyTarget } from './useReplyTarget';

export function ConversationComposer({
  sessionId,
  machineId,
  readOnlyReason,
}: {
  sessionId: string;
  machineId: string | undefined;
  readOnlyReason: string | undefined;
}) {
  const field = useRef<TextInput>(null);
  const isInFront = useIsFocused();
  const { text, setText, currentText } = useDraft(sessionId, !readOnlyReason);
  const { replyTo, clearReply } = useReplyTarget(sessionId, machineId, {
    currentText,
    setText,
    focus: () => field.current?.focus(),
  });
  const answering = useAnsweringView(sessionId);
  const isTurnRunning = useStorage((state) => {
    const session = state.sessions.get(sessionId);
    const runtime = session && resolveSessionRuntimeState(session);
    return !!runtime && (runtime.isBusy || runtime.state === 'permission_required');
  });

  useEffect(() => {
    if (!isInFront) return;
    focusOnDesktop(field.current);
    return useInlineChoiceComposerStore.subscribe(({ focusTick }, before) => {
      if (focusTick.get(sessionId) !== before.focusTick.get(sessionId)) field.current?.focus();
    });
  }, [sessionId, isInFront]);

  const send = () => {
    // A second press may come before the emptied field is drawn.
    const written = currentText();
    if (!written.trim()) return;
    setText('');
    clearReply();
    field.current?.focus();
    void sendComposed(sessionId, written, replyTo);
  };

  const abort = () => {
    // The button goes away, and would take the focus along.
    focusOnDesktop(field.current);
    sessionAbort(sessionId).catch((error: unknown) => Modal.alert(t('common.error'), failureText(error)));
  };

  return (
    <ContentColumn padded={false} style={styles.column}>
      <AgentInput
        ref={field}
        value={text}
        onChangeText={setText}
        placeholder={readOnlyReason ?? t('session.inputPlaceholder')}
        isSendDisabled={!!readOnlyReason}
        onSend={send}
        showAbortButton={isTurnRunning && !readOnlyReason}
        onAbort={abort}
      >
        <QueuedMessagesPanel sessionId={sessionId} />
        {answering && (
          <AnsweringCapsule
            question={answering.question}
            onCancel={() => useInlineChoiceComposerStore.getState().stopAnswering(sessionId)}
          />
        )}
        {replyTo && <ReplyCapsule excerpt={replyTo.excerpt} onCancel={clearReply} />}
      </AgentInput>
    </ContentColumn>
  );
}

/** On phones the keyboard would cover what there is to read. A browser would put the caret before the draft. */
function focusOnDesktop(field: unknown): void {
  if (!isDesktopWeb() || !(field instanceof HTMLTextAreaElement)) return;
  field.focus();
  field.setSelectionRange(field.value.length, field.value.length);
}

const styles = StyleSheet.create({
  column: { paddingHorizontal: ui.space[4], paddingTop: ui.space[1], paddingBottom: ui.space[3] },
});
