import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { PillBadge } from '@/components/ui/PillBadge';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { StatusDot } from '@/components/ui/StatusDot';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import type { McpServer } from '@/sync/ops/mcpServers';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { HTTP_TRANSPORT_NAME } from './McpServerFormCard';

export const MCP_DOT_SIZE = 7;

export function McpServerCard({
  server,
  changing,
  onToggle,
  onDelete,
}: {
  server: McpServer;
  changing: boolean;
  onToggle: (enabled: boolean) => void;
  onDelete: () => void;
}) {
  const { status: colors, warningCritical } = useUnistyles().theme.colors;
  const { id, name, enabled, transport, command, url, status, toolCount = 0, error } = server;
  const isStdio = (typeof transport === 'string' ? transport : transport?.type) === 'stdio';
  const state =
    status === 'connected'
      ? { color: colors.connected, word: t('mcp.connected') }
      : status === 'error'
        ? { color: warningCritical, word: t('mcp.error') }
        : { color: colors.disconnected, word: t('mcp.disconnected') };
  return (
    <SettingsCard style={styles.card} testID={`mcp-server-${id}`}>
      <View style={styles.line}>
        <StatusDot color={state.color} size={MCP_DOT_SIZE} />
        <Text accessibilityRole="header" aria-level={2} style={styles.name}>
          {name || id}
        </Text>
        <Switch
          accessibilityLabel={name || id}
          value={enabled}
          disabled={changing}
          onValueChange={onToggle}
          testID={`mcp-toggle-${id}`}
        />
      </View>
      <View style={styles.line}>
        <PillBadge label={isStdio ? 'stdio' : HTTP_TRANSPORT_NAME} />
        <Text numberOfLines={1} style={styles.place}>
          {command || url}
        </Text>
      </View>
      <View style={styles.line}>
        <Text
          style={styles.facts}
        >{`${t('chatList.toolsCount', { count: toolCount })} · ${state.word}`}</Text>
        <Button
          label={t('common.delete')}
          variant="ghost"
          size="compact"
          disabled={changing}
          onPress={onDelete}
          style={styles.delete}
          testID={`mcp-delete-${id}`}
        />
      </View>
      {!!error && <Text style={styles.error}>{error}</Text>}
    </SettingsCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { marginBottom: ui.space[3] },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  name: { ...ui.type.body, ...semiBoldText(), flex: 1, minWidth: 0, color: theme.colors.text },
  place: { ...ui.type.caption, ...Typography.mono(), flex: 1, color: theme.colors.textSecondary },
  facts: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
  // Its label ends where the switch does.
  delete: { marginRight: -buttonTextInset('compact') },
  error: { ...ui.type.caption, color: theme.colors.warningCritical },
}));
