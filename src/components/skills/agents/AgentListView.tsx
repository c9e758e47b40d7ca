/** Lists the agents that are defined on a machine. The user can open them, define another, or delete their own. */

import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { touchGap } from '@/components/ui/hitArea';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadedView } from '@/components/ui/LoadedView';
import { layout } from '@/components/ui/layout/ContentColumn';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { runAction } from '@/hooks/useAction';
import { useAgents } from '@/hooks/useAgents';
import { usePageMachine } from '@/hooks/usePageMachine';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import type { AgentDefinition } from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { AGENT_SOURCES, sourceGroups } from '../sourceGroups';
import { AgentSourceBadge, AgentSourceTile } from './AgentSource';
import { CreateAgentModal } from './CreateAgentModal';

export function AgentListView() {
  const machineId = usePageMachine(useLocalSearchParams<{ machineId?: string }>().machineId);
  const { list, createAgent, deleteAgent } = useAgents({ machineId });
  const [isCreating, setCreating] = useState(false);
  const router = useRouter();
  const { theme } = useUnistyles();

  if (!machineId) {
    return (
      <OnceMachinesKnown>
        <CenteredNotice icon="cloud-offline-outline" title={t('agent.noMachine')} />
      </OnceMachinesKnown>
    );
  }

  const askToDelete = async ({ id, name }: AgentDefinition) => {
    const question = askAbout(machineId, t('agent.deleteMessage', { name }));
    const isConfirmed = await Modal.confirm(t('agent.deleteTitle'), question, {
      confirmText: t('common.delete'),
      destructive: true,
    });
    if (isConfirmed) await runAction(() => deleteAgent(id));
  };

  return (
    <View style={styles.page} testID="screen-agents">
      <ItemList containerStyle={styles.content}>
        <View style={styles.header}>
          <View style={styles.machine}>
            <OtherMachineName machineId={machineId} />
          </View>
          <Button
            size="compact"
            label={t('agent.newAgent')}
            leading={<Icon name="add" size={16} color={buttonLook(theme.colors, 'primary').label} />}
            onPress={() => setCreating(true)}
            testID="agent-new"
          />
        </View>
        <LoadedView
          load={list}
          empty={
            <CenteredNotice
              icon="construct-outline"
              title={t('agent.emptyTitle')}
              hint={t('agent.emptyDescription')}
            />
          }
        >
          {(agents) =>
            sourceGroups(agents, AGENT_SOURCES).map(({ source, label, items }) => (
              <ItemGroup key={source} title={label}>
                {items.map((agent) => (
                  <AgentRow
                    key={agent.id}
                    agent={agent}
                    source={source}
                    onPress={() =>
                      router.push({ pathname: '/agent/[id]', params: { id: agent.id, machineId } })
                    }
                    onDelete={source === 'builtin' ? undefined : () => void askToDelete(agent)}
                  />
                ))}
              </ItemGroup>
            ))
          }
        </LoadedView>
      </ItemList>
      <CreateAgentModal visible={isCreating} onClose={() => setCreating(false)} onCreate={createAgent} />
    </View>
  );
}

function AgentRow({
  agent: { id, name, description },
  source,
  onPress,
  onDelete,
}: {
  agent: AgentDefinition;
  source: string;
  onPress: () => void;
  onDelete: (() => void) | undefined;
}) {
  const entries: ContextMenuEntry[] = onDelete
    ? [
        {
          key: 'delete',
          label: t('common.delete'),
          icon: 'trash-outline',
          destructive: true,
          onSelect: onDelete,
        },
      ]
    : [];
  const onContextMenu = useContextMenuTrigger(() => entries);
  return (
    <View {...{ onContextMenu }}>
      <Item
        title={name}
        subtitle={description || id}
        leftElement={<AgentSourceTile source={source} />}
        rightElement={<AgentSourceBadge source={source} />}
        onPress={onPress}
        onLongPress={onDelete}
        testID={`agent-${id}`}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  machine: { flex: 1, minWidth: 0 },
  content: { flexGrow: 1 },
  header: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingTop: ui.space[4],
    paddingBottom: touchGap(ui.control.compact, 0) / 2,
    paddingHorizontal: ui.space[4],
  },
});
