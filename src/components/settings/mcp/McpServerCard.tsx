import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { PillBadge } from '@/components/ui/PillBadge';
import { StatusDot } from '@/components/ui/StatusDot';
import { FailureText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import type { McpServer } from '@/sync/ops/mcpServers';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { HTTP_TRANSPORT_NAME } from './McpServerFormCard';

export function McpServerCard({
  server,
  isAway,
  changing,
  onToggle,
  onDelete,
}: {
  server: McpServer;
  /** Whether the server's machine is offline. The card then shows the last known status. */
  isAway: boolean;
  changing: boolean;
  onToggle: (enabled: boolean) => void;
  onDelete: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const { id, name, enabled, transport, command, url, status, toolCount = 0, error } = server;
  const isStdio = (typeof transport === 'string' ? transport : transport?.type) === 'stdio';
  const [color, word] =
    status === 'connected' && !isAway
      ? [colors.status.connected, t('mcp.connected')]
      : status === 'error'
        ? [colors.warningCritical, t('mcp.error')]
        : [colors.status.disconnected, t('mcp.disconnected')];
  return (
    <Surface tone="muted" border style={styles.card} testID={`mcp-server-${id}`}>
      <View style={styles.line}>
        <StatusDot color={color} />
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
        <Text style={styles.facts}>{`${t('mcp.toolsCount', { count: toolCount })} · ${word}`}</Text>
        <Button
          label={t('common.delete')}
          accessibilityLabel={t('common.labelled', { label: t('common.delete'), value: name || id })}
          variant="ghost"
          size="compact"
          disabled={changing}
          onPress={onDelete}
          testID={`mcp-delete-${id}`}
        />
      </View>
      {!!error && <FailureText>{error}</FailureText>}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[2], marginBottom: ui.space[3] },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  name: { ...ui.type.body, ...semiBoldText(), flex: 1, minWidth: 0, color: theme.colors.text },
  place: { ...ui.type.caption, ...Typography.mono(), flex: 1, color: theme.colors.textSecondary },
  facts: { ...ui.type.label, flex: 1, color: theme.colors.textSecondary },
}));
