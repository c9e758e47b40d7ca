/** One request of an agent that waits for permission: what it wants to do, and the answers. */
import { useState } from 'react';
import { View } from 'react-native';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestHeading } from '@/components/ui/request/RequestHeading';
import { Text } from '@/components/ui/Text';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { AskUserQuestionView } from '../views/AskUserQuestionView';
import { PermissionFooter } from './PermissionFooter';
import { buildDetails, commandFromInput, pendingCall, requestInWords, toolLine } from './permissionDetails';
import { RequestDetails } from './RequestDetails';

export type PendingPermission = {
  id: string;
  tool: string;
  arguments?: unknown;
  createdAt?: number | null;
  /** The background agent that requested it, if it was not the session's own. */
  originSessionId?: string | null;
  originAgentId?: string | null;
  originAgentLabel?: string | null;
};

type PermissionRequestCardProps = {
  sessionId: string;
  pendingPermission: PendingPermission;
  metadata: Metadata | null;
};

const ORIGIN_ID_CHARS = 8;

export function PermissionRequestCard({
  sessionId,
  pendingPermission,
  metadata,
}: PermissionRequestCardProps) {
  const { id, tool: name, arguments: input, createdAt } = pendingPermission;
  const [requestedAt] = useState(() => createdAt ?? Date.now());
  const tool: ToolCall = {
    ...pendingCall(name, input, requestedAt),
    permission: { id, status: 'pending' },
  };
  const isQuestion = name === 'AskUserQuestion';
  // The form shows all that a question holds.
  const details = isQuestion ? [] : buildDetails(name, input, metadata);
  const agent = originOf(pendingPermission);
  return (
    <View
      role="group"
      aria-label={requestInWords(pendingPermission, metadata)}
      style={[dockStyles.body, dockStyles.embedded]}
      testID="permission-request"
    >
      <RequestHeading icon={commandFromInput(input) ? 'terminal-outline' : 'shield-outline'}>
        <Text style={dockStyles.title}>{t('status.permissionRequired')}</Text>
        <Text numberOfLines={1} style={dockStyles.hint}>
          {toolLine(tool, metadata)}
        </Text>
        {!!agent && (
          <Text numberOfLines={1} style={dockStyles.hint}>
            {revealHidden(t('status.permissionFromAgent', { agent }))}
          </Text>
        )}
      </RequestHeading>
      <RequestDetails tool={tool} rows={details} />
      {isQuestion ? (
        <AskUserQuestionView tool={tool} metadata={metadata} messages={[]} sessionId={sessionId} />
      ) : (
        <PermissionFooter
          permission={{ id, status: 'pending' }}
          sessionId={sessionId}
          toolName={name}
          toolInput={input}
        />
      )}
    </View>
  );
}

function originOf({
  originAgentLabel,
  originAgentId,
  originSessionId,
}: PendingPermission): string | undefined {
  return originAgentLabel || originAgentId || originSessionId?.slice(0, ORIGIN_ID_CHARS);
}
