/** The answers to a permission request. Afterwards they show which one was given. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { Button } from '@/components/ui/Button';
import type { ButtonVariant } from '@/components/ui/buttonLook';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { ReplyBubble } from '@/components/ui/request/CardReplyStatus';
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
  refuse: { label: 'claude.permissions.noTellClaude', variant: 'destructive' },
  'for-tool': { label: 'claude.permissions.yesForTool', variant: 'secondary' },
  'all-edits': { label: 'claude.permissions.yesAllowAllEdits', variant: 'secondary' },
  allow: { label: 'common.yes', variant: 'primary' },
};

export function PermissionFooter({ permission, sessionId, toolName, toolInput }: PermissionFooterProps) {
  const [sending, setSending] = useState<PermissionAnswer | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  // A second press can arrive before the next render.
  const isSending = useRef(false);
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
    setSending(answer);
    setFailure(null);
    try {
      await send(answer);
    } catch (error) {
      frontendLog(`[tools] a permission was not answered: ${errorText(error)}`, 'warn');
      setFailure(answerFailureText(error));
    }
    isSending.current = false;
    setSending(null);
  };

  return (
    <>
      <AnswerFailure text={recorded ? null : failure} testID="answer-failure" />
      <AnswerRow unasked={recorded ? null : permission.id}>
        {offeredPermissionAnswers(toolName).map((answer) => (
          <Button
            key={answer}
            size="compact"
            variant={BUTTONS[answer].variant}
            label={t(BUTTONS[answer].label)}
            loading={sending === answer}
            disabled={recorded ? recorded !== answer : sending !== null}
            onPress={() => void press(answer)}
            testID={`permission-${answer}`}
          />
        ))}
      </AnswerRow>
      {permission.status === 'denied' && !!permission.reason && (
        <View style={styles.reason}>
          <ReplyBubble text={permission.reason} testID="permission-reason" />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({ reason: { marginTop: ui.space[3] } });
