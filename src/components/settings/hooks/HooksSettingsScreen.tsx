/** Lists the hook points of a machine's agents, with the plugins that use them. This page changes nothing. */

import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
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
      testID="screen-settings-hooks"
    >
      <View style={styles.page}>
        <PageMachineName machineId={machineId} />
        {loading && !data && <ActivityIndicator size="small" />}
        {!machineId && (
          <OnceMachinesKnown>
            <Surface tone="muted" border>
              <Text style={styles.caption}>{t('settingsHooks.noMachineAvailable')}</Text>
            </Surface>
          </OnceMachinesKnown>
        )}
        {failure && !loading && (
          <View testID="hooks-error">
            <LoadErrorState error={failure} variant="banner" onRetry={reload} />
          </View>
        )}
        {data && data.events.length > 0 && <HookPointList points={data.events} />}
      </View>
    </SettingsPage>
  );
}

function HookPointList({ points }: { points: readonly HookPoint[] }) {
  const declared = points.reduce((sum, { hooks }) => sum + hooks.length, 0);
  return (
    <>
      <Surface tone="muted" border style={styles.summary} testID="hooks-summary">
        <Text style={styles.heading}>{t('settingsHooks.summary', { count: points.length, declared })}</Text>
        <Text style={styles.caption}>{t('settingsHooks.summaryDescription')}</Text>
      </Surface>
      {groupHookPoints(points).map((group) => (
        <SettingsSection
          key={group.id}
          title={t(`settingsHooks.groups.${group.id}.title`)}
          style={styles.section}
        >
          <Text style={styles.caption}>{t(`settingsHooks.groups.${group.id}.description`)}</Text>
          {group.points.map((point) => (
            <HookPointCard key={point.event} {...point} />
          ))}
        </SettingsSection>
      ))}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[5] },
  section: { marginBottom: 0 },
  summary: { gap: ui.space[2] },
  heading: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
