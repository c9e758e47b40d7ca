import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadedView } from '@/components/ui/LoadedView';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type AgentDefinition, machineGetAgent } from '@/sync/ops/marketsAndAgents';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { AgentSourceBadge } from './AgentSource';

const TILE_SIZE = 64;
const NO_MODEL = '--';

export function AgentDetailPage() {
  const { id, machineId: listedOn } = useLocalSearchParams<{ id: string; machineId?: string }>();
  const chosen = useWobbaMachineId();
  const machineId = listedOn || chosen;
  const agent = useKeyedLoad(machineId && id ? ([machineId, id] as const) : null, (key) =>
    machineGetAgent(...key),
  );
  const notFound = <CenteredNotice icon="alert-circle-outline" title={t('agent.notFound')} />;

  return (
    <ItemList containerStyle={styles.content} testID="screen-agent">
      {!agent.data && (
        <View style={styles.machine}>
          <OtherMachineName machineId={machineId} />
        </View>
      )}
      {machineId && id ? (
        <LoadedView
          load={agent}
          waitingText={t('agent.loading')}
          isEmpty={(definition) => definition === null}
          empty={notFound}
        >
          {(definition) => definition && <Definition agent={definition} machineId={machineId} />}
        </LoadedView>
      ) : (
        notFound
      )}
    </ItemList>
  );
}

function Definition({ agent, machineId }: { agent: AgentDefinition; machineId: string }) {
  const { theme } = useUnistyles();
  const { id, name, description, source, model, version, agent_type: type, skills, instructions } = agent;
  const tools = [
    { label: t('agent.allowedTools'), names: agent.allowed_tools },
    { label: t('agent.excludedTools'), names: agent.excluded_tools },
    { label: t('agent.tools'), names: agent.tools },
  ].filter(({ names }) => names.length > 0);

  return (
    <>
      <View style={styles.head}>
        <View style={styles.tile}>
          <Icon name="construct-outline" size={28} color={theme.colors.textSecondary} />
        </View>
        <Text accessibilityRole="header" aria-level={2} style={styles.name}>
          {name}
        </Text>
        {!!description && <Text style={styles.description}>{description}</Text>}
        <OtherMachineName machineId={machineId} />
        <AgentSourceBadge source={source === 'builtin' || source === 'global' ? source : 'workspace'} />
      </View>

      <ItemGroup title={t('agent.detailInfo')}>
        <Item title={t('agent.id')} detail={id} copy={id} showChevron={false} />
        <Item title={t('agent.model')} detail={model || NO_MODEL} />
        {!!version && <Item title={t('agent.version')} detail={version} />}
        {!!type && <Item title={t('agent.type')} detail={type} />}
      </ItemGroup>
      {tools.length > 0 && (
        <ItemGroup title={t('agent.detailTools')}>
          {tools.map(({ label, names }) => (
            <Item key={label} title={label} subtitle={names.join(', ')} subtitleLines={0} />
          ))}
        </ItemGroup>
      )}
      {skills.length > 0 && (
        <ItemGroup title={t('agent.detailSkills')}>
          {skills.map((skill) => (
            <Item
              key={skill}
              title={skill}
              icon={<Icon name="flash-outline" size={20} color={theme.colors.textSecondary} />}
            />
          ))}
        </ItemGroup>
      )}
      {!!instructions && (
        <ItemGroup title={t('agent.detailInstructions')}>
          <Text selectable style={styles.instructions}>
            {instructions}
          </Text>
        </ItemGroup>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { flexGrow: 1 },
  machine: { alignItems: 'center', paddingTop: ui.space[4] },
  head: {
    alignItems: 'center',
    gap: ui.space[2],
    paddingTop: ui.space[6],
    paddingHorizontal: ui.space[6],
  },
  tile: {
    width: TILE_SIZE,
    height: TILE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHigh,
  },
  name: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  description: { ...ui.type.body, textAlign: 'center', color: theme.colors.textSecondary },
  instructions: { ...ui.type.body, padding: ui.space[4], color: theme.colors.text },
}));
