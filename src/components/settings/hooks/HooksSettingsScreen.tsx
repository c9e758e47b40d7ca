/** Lists the hook points of a machine's agents, with the plugins that use them. This page changes nothing. */

import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { AddMachineButton } from '@/components/machines/readiness/AddMachineButton';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { Section } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { usePageMachine } from '@/hooks/usePageMachine';
import { useReturn } from '@/hooks/useReturn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type HookPoint, machineListHookPoints } from '@/sync/hostPlugins/hookPoints';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { HookPointCard } from './HookPointCard';
import { groupHookPoints } from './hookGroups';

export function HooksSettingsScreen() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const machineId = usePageMachine(routeMachineId);
  const { data, error, loading, reload } = useKeyedLoad(machineId, (id) => machineListHookPoints(id));
  // Plugins may have come, gone or been switched meanwhile.
  useReturn(() => void reload());
  const failure = error ?? data?.error;
  return (
    <SettingsPage
      title={t('settingsHooks.title')}
      subtitle={t('settingsHooks.subtitle')}
      contentStyle={styles.page}
      testID="screen-settings-hooks"
    >
      <PageMachineName machineId={machineId} />
      {loading && !data && <ActivityIndicator size="small" />}
      {!machineId && (
        <OnceMachinesKnown>
          <SettingsCard>
            <Text style={styles.caption}>{t('settingsHooks.noMachineAvailable')}</Text>
          </SettingsCard>
          <AddMachineButton />
        </OnceMachinesKnown>
      )}
      {failure && !loading && (
        <View testID="hooks-error">
          <LoadErrorState error={failure} variant="banner" onRetry={reload} />
        </View>
      )}
      {data && data.events.length > 0 && <HookPointList points={data.events} />}
    </SettingsPage>
  );
}

function HookPointList({ points }: { points: readonly HookPoint[] }) {
  const declared = points.reduce((sum, { hooks }) => sum + hooks.length, 0);
  return (
    <>
      <SettingsCard testID="hooks-summary">
        <Text style={styles.heading}>{t('settingsHooks.summary', { count: points.length, declared })}</Text>
        <Text style={styles.caption}>{t('settingsHooks.summaryDescription')}</Text>
      </SettingsCard>
      {groupHookPoints(points).map((group) => (
        <Section
          key={group.id}
          title={t(`settingsHooks.groups.${group.id}.title`)}
          hint={t(`settingsHooks.groups.${group.id}.description`)}
        >
          {group.points.map((point) => (
            <HookPointCard key={point.event} {...point} />
          ))}
        </Section>
      ))}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  heading: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
