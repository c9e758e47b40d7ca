/** One request of an agent that waits for permission: what it wants to do, and the answers. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { dockStyles } from '@/components/decisions/dockStyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { AskUserQuestionView } from '../views/AskUserQuestionView';
import { PermissionFooter } from './PermissionFooter';
import { buildDetails, commandFromInput, type PermissionDetailRow, toolDisplay } from './permissionDetails';

export type PendingPermission = {
  id: string;
  tool: string;
  arguments?: unknown;
  createdAt?: number | null;
  /** The background agent that asked, if it was not the session's own. */
  originSessionId?: string | null;
  originAgentId?: string | null;
  originAgentLabel?: string | null;
};

type PermissionRequestCardProps = {
  sessionId: string;
  pendingPermission: PendingPermission;
  metadata: Metadata | null;
  /** "embedded" lies flush in a surface that is there already. */
  variant?: 'embedded' | 'card';
};

const ORIGIN_ID_CHARS = 8;
/** Two lines hold no more, and a browser lays out all it is given. */
const FOLDED_MAX_CHARS = 1000;
const OPEN_MAX_CHARS = 20_000;

export function PermissionRequestCard({
  sessionId,
  pendingPermission,
  metadata,
  variant = 'embedded',
}: PermissionRequestCardProps) {
  const { theme } = useUnistyles();
  const { id, tool: name, arguments: input, createdAt } = pendingPermission;
  const [askedAt] = useState(() => createdAt ?? Date.now());
  const tool: ToolCall = {
    name,
    state: 'running',
    input,
    createdAt: askedAt,
    startedAt: null,
    completedAt: null,
    description: null,
    permission: { id, status: 'pending' },
  };
  const isQuestion = name === 'AskUserQuestion';
  // The form shows all that a question holds.
  const details = isQuestion ? [] : buildDetails(name, input, metadata);
  const agent = originOf(pendingPermission);
  return (
    <View
      style={[dockStyles.body, variant === 'card' ? dockStyles.card : dockStyles.embedded]}
      testID="permission-request"
    >
      <View style={styles.header}>
        <View style={dockStyles.icon}>
          <Icon
            name={commandFromInput(input) ? 'terminal-outline' : 'shield-outline'}
            size={18}
            color={theme.colors.text}
          />
        </View>
        <View style={styles.words}>
          <Text style={styles.title}>{t('status.permissionRequired')}</Text>
          <Text numberOfLines={1} style={styles.note}>
            {toolDisplay(tool, metadata)}
          </Text>
          {!!agent && (
            <Text numberOfLines={1} style={styles.note}>
              {t('status.permissionFromAgent', { agent })}
            </Text>
          )}
        </View>
      </View>
      {details.length > 0 && <Details rows={details} />}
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

/** A press unfolds the values: nobody should allow a command of which they can't see the end. */
function Details({ rows }: { rows: readonly PermissionDetailRow[] }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <PlainPressable
      aria-expanded={isOpen}
      onPress={() => setIsOpen(!isOpen)}
      feedback="fill"
      style={styles.details}
      testID="permission-details"
    >
      {rows.map(({ label, value, monospace, wraps }) => (
        <View key={label} style={styles.detail}>
          <Text numberOfLines={1} style={styles.detailLabel}>
            {label}
          </Text>
          <Text
            numberOfLines={isOpen ? undefined : wraps ? 2 : 1}
            style={[styles.detailValue, monospace && styles.monospace]}
          >
            {isOpen ? withoutMiddle(value) : value.slice(0, FOLDED_MAX_CHARS)}
          </Text>
        </View>
      ))}
    </PlainPressable>
  );
}

function withoutMiddle(value: string): string {
  if (value.length <= OPEN_MAX_CHARS) return value;
  return `${value.slice(0, OPEN_MAX_CHARS / 2)}\n…\n${value.slice(-OPEN_MAX_CHARS / 2)}`;
}

function originOf({
  originAgentLabel,
  originAgentId,
  originSessionId,
}: PendingPermission): string | undefined {
  return originAgentLabel || originAgentId || originSessionId?.slice(0, ORIGIN_ID_CHARS);
}

const styles = StyleSheet.create((theme) => ({
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  details: {
    gap: ui.space[1],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceRipple,
  },
  detail: { flexDirection: 'row', gap: ui.space[2] },
  detailLabel: { minWidth: 58, ...ui.type.caption, color: theme.colors.textSecondary },
  detailValue: { flex: 1, minWidth: 0, ...ui.type.caption, color: theme.colors.text },
  monospace: { ...Typography.mono(), color: theme.colors.text },
}));
