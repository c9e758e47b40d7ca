/** The answers to a permission request. Afterwards they show which one was given. */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { AnswerFailure } from '@/components/decisions/AnswerFailure';
import { ReplyBubble } from '@/components/decisions/CardReplyStatus';
import { dockStyles } from '@/components/decisions/dockStyles';
import { Button } from '@/components/ui/Button';
import type { ButtonVariant } from '@/components/ui/buttonLook';
import { sessionAllow, sessionDeny } from '@/sync/ops/interactions';
import { storage } from '@/sync/store/storage';
import type { ToolPermission } from '@/sync/transcript/reducer/reducerTypes';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import {
  offeredPermissionAnswers,
  type PermissionAnswer,
  permissionRule,
  recordedPermissionAnswer,
} from './permissionAnswers';

type PermissionFooterProps = {
  permission: Pick<ToolPermission, 'id' | 'status' | 'mode' | 'allowedTools' | 'reason'>;
  sessionId: string;
  toolName: string;
  toolInput: unknown;
};

const BUTTONS: Record<PermissionAnswer, { label: TextKey; variant: ButtonVariant }> = {
  refuse: { label: 'claude.permissions.noTellClaude', variant: 'secondary' },
  'for-tool': { label: 'claude.permissions.yesForTool', variant: 'secondary' },
  'all-edits': { label: 'claude.permissions.yesAllowAllEdits', variant: 'secondary' },
  allow: { label: 'common.yes', variant: 'primary' },
};

/** The next request appears in place of the answered one, where a double click would allow it unread. */
const UNREAD_MS = 500;
const lastAnswer = { requestId: '', holdsNextUntil: 0 };

export function PermissionFooter({ permission, sessionId, toolName, toolInput }: PermissionFooterProps) {
  const [sending, setSending] = useState<PermissionAnswer | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  // A second press can arrive before the next render.
  const isSending = useRef(false);
  const isUnread = useIsUnread(permission.id);
  const recorded = recordedPermissionAnswer(permission, toolName, toolInput);

  const send = async (answer: PermissionAnswer) => {
    const { id } = permission;
    switch (answer) {
      case 'refuse':
        return sessionDeny(sessionId, id, undefined, undefined, 'abort');
      case 'for-tool': {
        const rule = permissionRule(toolName, toolInput);
        return sessionAllow(sessionId, id, undefined, [rule], 'approved_for_session');
      }
      case 'all-edits':
        await sessionAllow(sessionId, id, 'acceptEdits');
        return storage.getState().updateSessionPermissionMode(sessionId, 'acceptEdits');
      case 'allow':
        return sessionAllow(sessionId, id);
    }
  };

  const press = async (answer: PermissionAnswer) => {
    if (recorded || isSending.current) return;
    isSending.current = true;
    holdNextRequest(permission.id, Number.POSITIVE_INFINITY);
    setSending(answer);
    setFailure(null);
    try {
      await send(answer);
    } catch (error) {
      frontendLog(`[tools] a permission was not answered: ${errorText(error)}`, 'warn');
      setFailure(answerFailureText(error));
    }
    isSending.current = false;
    holdNextRequest(permission.id, Date.now() + UNREAD_MS);
    setSending(null);
  };

  return (
    <>
      <AnswerFailure text={recorded ? null : failure} testID="answer-failure" />
      <View style={dockStyles.actions}>
        {offeredPermissionAnswers(toolName).map((answer) => (
          <Button
            key={answer}
            size="compact"
            variant={BUTTONS[answer].variant}
            label={t(BUTTONS[answer].label)}
            loading={sending === answer}
            disabled={recorded ? recorded !== answer : isUnread || sending !== null}
            onPress={() => void press(answer)}
            testID={`permission-${answer}`}
          />
        ))}
      </View>
      {permission.status === 'denied' && !!permission.reason && (
        <View style={styles.reason}>
          <ReplyBubble text={permission.reason} testID="permission-reason" />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({ reason: { marginTop: ui.space[3] } });

function holdNextRequest(answeredId: string, until: number): void {
  Object.assign(lastAnswer, { requestId: answeredId, holdsNextUntil: until });
}

function useIsUnread(requestId: string): boolean {
  const [isUnread, setIsUnread] = useState(
    () => lastAnswer.requestId !== requestId && Date.now() < lastAnswer.holdsNextUntil,
  );
  useEffect(() => {
    if (!isUnread) return;
    const timer = setTimeout(() => setIsUnread(false), UNREAD_MS);
    return () => clearTimeout(timer);
  }, [isUnread]);
  return isUnread;
}
