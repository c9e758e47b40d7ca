/** The MCP servers that provide tools for a machine's agents. */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { presenceWord } from '@/components/machines/machineTexts';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { touchGap } from '@/components/ui/hitArea';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { keptForm } from '@/hooks/keptForm';
import { useAction } from '@/hooks/useAction';
import { useMachinePresence } from '@/hooks/useOutage';
import { useReturn } from '@/hooks/useReturn';
import { Modal } from '@/modal';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { McpServerCard } from './McpServerCard';
import { McpServerFormCard } from './McpServerFormCard';
import { EMPTY_MCP_FIELDS } from './mcpServerForm';
import { useMcpMachine, useMcpServers } from './useMcpServers';

const useMcpFields = keptForm(EMPTY_MCP_FIELDS);

export function MCPScreen() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const { machines, machineId, choose } = useMcpMachine(routeMachineId);
  return (
    <SettingsPage title={t('mcp.title')} subtitle={t('mcp.subtitle')} testID="screen-settings-mcp">
      {machines.length === 0 ? (
        <OnceMachinesKnown>
          <CenteredNotice icon="desktop-outline" title={t('mcp.noServers')} />
        </OnceMachinesKnown>
      ) : (
        <>
          {routeMachineId ? (
            <View style={machines.length > 1 && styles.machine}>
              <PageMachineName machineId={machineId} />
            </View>
          ) : (
            <MachineChooser machines={machines} machineId={machineId} onChoose={choose} />
          )}
          <MCPManager key={machineId} machineId={machineId} />
        </>
      )}
    </SettingsPage>
  );
}

/** Lists the servers of one machine, and adds, switches and deletes them. */
function MCPManager({ machineId }: { machineId: string | undefined }) {
  const { list, toggle, remove, add, isChanging } = useMcpServers(machineId);
  const { data: servers = [], error, loading, reload } = list;
  // An agent or another device may have changed something meanwhile.
  useReturn(() => void reload());
  const isAway = useIsMachineOnline(machineId) === false;
  const [fields, setFields] = useMcpFields(machineId);
  const [isFormOpen, setFormOpen] = useState(fields !== EMPTY_MCP_FIELDS);
  const saving = useAction({ name: 'add-mcp-server', key: machineId });

  const closeForm = () => {
    setFormOpen(false);
    setFields(EMPTY_MCP_FIELDS);
  };
  const save = async () => {
    if (!fields.name.trim()) return Modal.alert(t('common.error'), t('mcp.nameRequired'));
    await saving.run(async () => {
      const failure = await add(fields);
      if (failure !== null) return Modal.alert(t('common.error'), failure);
      closeForm();
      await reload({ force: false });
    });
  };

  return (
    <>
      <View style={styles.add}>
        <Button
          label={t('mcp.addServer')}
          variant={isFormOpen ? 'secondary' : 'primary'}
          size="compact"
          onPress={() => setFormOpen(!isFormOpen)}
          testID="mcp-add"
        />
      </View>
      {isFormOpen && (
        <McpServerFormCard
          fields={fields}
          onChange={setFields}
          saving={saving.busy}
          onSave={() => void save()}
          onCancel={closeForm}
        />
      )}
      {error && !loading && (
        <View style={styles.banner}>
          <LoadErrorState error={error} variant="banner" onRetry={reload} />
        </View>
      )}
      {servers.length === 0 &&
        (loading ? (
          <ActivityIndicator size="small" />
        ) : (
          !error &&
          !isFormOpen && (
            <CenteredNotice
              icon="git-network-outline"
              title={t('mcp.noServers')}
              hint={t('mcp.noServersDescription')}
            />
          )
        ))}
      {servers.map((server) => (
        <McpServerCard
          key={server.id}
          server={server}
          isAway={isAway}
          changing={isChanging(server.id)}
          onToggle={(enabled) => void toggle(server, enabled)}
          onDelete={() => void remove(server)}
        />
      ))}
    </>
  );
}

/** If there is only one machine, its name is shown without a choice. */
function MachineChooser({
  machines,
  machineId,
  onChoose,
}: {
  machines: readonly Machine[];
  machineId: string | undefined;
  onChoose: (machineId: string) => void;
}) {
  const [only, ...others] = machines;
  if (only && others.length === 0) return only.id === machineId && <MachineLine machine={only} />;
  return (
    <SettingsSection title={t('mcp.selectDevice')}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.pills}>
        {machines.map((machine) => (
          <ChoicePill
            key={machine.id}
            label={getMachineDisplayName(machine)}
            leading={<OnlineDot machineId={machine.id} />}
            selected={machine.id === machineId}
            onPress={() => onChoose(machine.id)}
            testID="mcp-machine"
          />
        ))}
      </ScrollView>
    </SettingsSection>
  );
}

function MachineLine({ machine }: { machine: Machine }) {
  const presence = useMachinePresence(machine.id);
  const word = t(presence === 'online' ? 'mcp.connected' : 'mcp.disconnected');
  return (
    <View style={styles.machine}>
      <OnlineDot machineId={machine.id} />
      <Text style={styles.machineText}>
        {`${getMachineDisplayName(machine)} · ${presence === 'unknown' ? presenceWord(presence) : word}`}
      </Text>
    </View>
  );
}

function OnlineDot({ machineId }: { machineId: string }) {
  const { connected, disconnected } = useUnistyles().theme.colors.status;
  return <StatusDot color={useMachinePresence(machineId) === 'online' ? connected : disconnected} />;
}

const styles = StyleSheet.create((theme) => ({
  // Without this padding, the row would clip the touch areas of its pills.
  pills: { gap: ui.space[2], paddingVertical: touchGap(ui.control.compact, 0) / 2 },
  machine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], marginBottom: ui.space[3] },
  machineText: { ...ui.type.label, flexShrink: 1, color: theme.colors.textSecondary },
  add: { alignItems: 'flex-end', marginBottom: ui.space[3] },
  banner: { marginBottom: ui.space[3] },
}));
