/** The agents that are defined on a machine. The user opens one, defines another, or deletes an own one. */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AGENT_SOURCES, sourceGroups } from '@/components/composer/pickers/sourceGroups';
import { Button } from '@/components/ui/Button';
import { buttonLook } from '@/components/ui/buttonLook';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadedView } from '@/components/ui/LoadedView';
import { layout } from '@/components/ui/layout/ContentColumn';
import { runAction } from '@/hooks/useAction';
import { useAgents } from '@/hooks/useAgents';
import { Modal } from '@/modal';
import type { AgentDefinition } from '@/sync/ops/marketsAndAgents';
import { usePageMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { AgentSourceBadge, AgentSourceTile } from './AgentSource';
import { CreateAgentModal } from './CreateAgentModal';

export function AgentListView() {
  const machineId = usePageMachine(useLocalSearchParams<{ machineId?: string }>().machineId);
  const { list, createAgent, deleteAgent } = useAgents({ machineId });
  const [isCreating, setCreating] = useState(false);
  const router = useRouter();
  const { theme } = useUnistyles();

  if (!machineId) return <CenteredNotice icon="cloud-offline-outline" title={t('agent.noMachine')} />;

  const askToDelete = async ({ id, name }: AgentDefinition) => {
    const isConfirmed = await Modal.confirm(t('agent.deleteTitle'), t('agent.deleteMessage', { name }), {
      confirmText: t('common.delete'),
      destructive: true,
    });
    if (isConfirmed) await runAction(() => deleteAgent(id));
  };

  return (
    <View style={styles.page} testID="screen-agents">
      <ItemList containerStyle={styles.content}>
        <View style={styles.header}>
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
                  <Item
                    key={agent.id}
                    title={agent.name}
                    subtitle={agent.description || agent.id}
                    leftElement={<AgentSourceTile source={source} />}
                    rightElement={<AgentSourceBadge source={source} />}
                    onPress={() =>
                      router.push({ pathname: '/agent/[id]', params: { id: agent.id, machineId } })
                    }
                    onLongPress={source === 'builtin' ? undefined : () => void askToDelete(agent)}
                    testID={`agent-${agent.id}`}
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

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { flexGrow: 1 },
  header: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    alignItems: 'flex-end',
    paddingTop: ui.space[4],
    paddingHorizontal: ui.space[4],
  },
});
