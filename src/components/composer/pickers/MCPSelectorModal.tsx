import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import type { McpServer } from '@/sync/ops/mcpServers';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { PickerDialog } from './PickerDialog';

const SIZE = { width: 380, height: 560, listHeight: 390 };
const MARK_SIZE = 20;

/** Lets the user choose the MCP servers of a conversation. The prefix of its tools' names identifies each server. */
export function MCPSelectorModal({
  servers,
  activeServerIds,
  onSelectionChange,
  onClose,
}: {
  servers: readonly McpServer[];
  activeServerIds: readonly string[];
  /** Called when the choice is confirmed, also with the servers that were active when the user began to change it. */
  onSelectionChange: (prefixes: string[], before: readonly string[]) => void;
  onClose: () => void;
}) {
  /** Null until the user changes something, since the active servers may still be loading from the machine. */
  const [changed, setChanged] = useState<{ selected: readonly string[]; before: readonly string[] } | null>(
    null,
  );
  const { selected, before } = changed ?? { selected: activeServerIds, before: activeServerIds };
  const setSelected = (prefixes: readonly string[]) => setChanged({ selected: prefixes, before });
  const isAllSelected = servers.length > 0 && selected.length === servers.length;

  const confirm = () => {
    onSelectionChange([...selected], before);
    onClose();
  };
  return (
    <PickerDialog
      title={t('mcp.selectMcp')}
      subtitle={t('mcp.selectMcpDescription')}
      onClose={onClose}
      size={SIZE}
      buttons={
        <>
          <ModalCancelButton onPress={onClose} />
          <ModalButton label={t('common.ok')} onPress={confirm} />
        </>
      }
      testID="mcp-selector"
    >
      <PlainPressable
        feedback="fill"
        onPress={() => setSelected(isAllSelected ? [] : servers.map(prefixOf))}
        style={styles.row}
        testID="mcp-select-all"
      >
        <Mark checked={isAllSelected} round />
        <Text style={styles.name}>{isAllSelected ? t('mcp.clearAll') : t('mcp.selectAll')}</Text>
      </PlainPressable>
      {servers.map((server) => {
        const prefix = prefixOf(server);
        const isSelected = selected.includes(prefix);
        const rest = selected.filter((other) => other !== prefix);
        return (
          <PlainPressable
            key={server.id}
            role="checkbox"
            aria-checked={isSelected}
            feedback="fill"
            onPress={() => setSelected(isSelected ? rest : [...rest, prefix])}
            style={styles.row}
            testID={`mcp-server-${server.id}`}
          >
            <Mark checked={isSelected} />
            <ServerDot status={server.status} />
            <View style={styles.words}>
              <Text numberOfLines={1} style={styles.name}>
                {server.name}
              </Text>
              <Text numberOfLines={1} style={styles.detail}>
                {detailOf(server)}
              </Text>
            </View>
          </PlainPressable>
        );
      })}
    </PickerDialog>
  );
}

function Mark({ checked, round = false }: { checked: boolean; round?: boolean }) {
  const { accent } = useUnistyles().theme.colors;
  return (
    <View style={[styles.mark, round && styles.round, checked && styles.checked]}>
      {checked && <Icon name="checkmark" size={14} color={accent.on} />}
    </View>
  );
}

function ServerDot({ status }: { status: string | undefined }) {
  const { success, textDestructive, textSecondary } = useUnistyles().theme.colors;
  if (status === 'connected') return <StatusDot color={success} />;
  return <StatusDot color={status === 'error' ? textDestructive : textSecondary} />;
}

function prefixOf({ toolNamePrefix, id }: McpServer): string {
  return toolNamePrefix ?? id;
}

function detailOf({ scope, toolCount = 0, transport }: McpServer): string {
  const type = typeof transport === 'string' ? transport : transport?.type;
  const parts = [t('mcp.toolsCount', { count: toolCount }), type === 'stdio' ? 'stdio' : 'Streamable HTTP'];
  return (scope ? [scope, ...parts] : parts).join(' · ');
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.large,
    paddingHorizontal: ui.space[6],
    paddingVertical: ui.space[2],
  },
  mark: {
    width: MARK_SIZE,
    height: MARK_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.space[1],
    borderWidth: 1,
    borderColor: theme.colors.textSecondary,
  },
  round: { borderRadius: ui.radius.pill },
  checked: { borderColor: theme.colors.accent.base, backgroundColor: theme.colors.accent.base },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
