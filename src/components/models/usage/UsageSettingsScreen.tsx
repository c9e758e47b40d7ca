/** The number of tokens that the agents of a machine have used, as counted by that machine. */

import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { touchGap } from '@/components/ui/hitArea';
import { LoadedView } from '@/components/ui/LoadedView';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SettingsPage } from '@/components/ui/page/SettingsPage';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useIsConnectionLost } from '@/hooks/useOutage';
import { usePageMachine } from '@/hooks/usePageMachine';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { machinePresence } from '@/sync/machines/machinePresence';
import {
  type LocalUsageRecord,
  periodCounters,
  totalTokens,
  type UsagePeriod,
} from '@/sync/models/localUsage';
import { machineGetLocalUsage } from '@/sync/ops/profiles';
import { useAllMachines, useLocalMachineId } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { UsageReport } from './UsageReport';

const ID_CHARS = 8;
const TABS_MAX_WIDTH = 420;
const WAITING_MIN_HEIGHT = 260;

export function UsageSettingsScreen() {
  return (
    <SettingsPage
      title={t('settingsNavigation.usage')}
      maxWidth={ui.content.wide}
      contentStyle={styles.page}
      testID="screen-settings-usage"
    >
      <LocalUsagePanel />
    </SettingsPage>
  );
}

function LocalUsagePanel() {
  const machines = useAllMachines();
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [period, setPeriod] = useState<UsagePeriod>('7days');
  const pageMachineId = usePageMachine(undefined);
  const machineId = chosenId ?? pageMachineId;
  const machine = machines.find(({ id }) => id === machineId);
  const usage = useKeyedLoad(machineId ? [machineId, period] : null, ([id, requestedPeriod]) =>
    machineGetLocalUsage(id, requestedPeriod),
  );

  const periods = [
    { key: 'today', label: t('usage.today') },
    { key: '7days', label: t('usage.last7Days') },
    { key: '30days', label: t('usage.last30Days') },
  ] as const;
  const periodLabel = periods.find(({ key }) => key === period)?.label;
  return (
    <>
      {machines.length > 1 && (
        <MachinePills machines={machines} machineId={machineId} onChoose={setChosenId} />
      )}
      <View style={styles.tabs}>
        <SegmentedTabs
          items={periods}
          active={period}
          onChange={setPeriod}
          testIdPrefix="local-usage-period"
          equalWidth
        />
      </View>
      {machineId ? (
        <View style={styles.body}>
          <LoadedView
            load={usage}
            isEmpty={hasNoTokens}
            empty={
              <SettingsCard testID="usage-empty-local">
                <CenteredNotice
                  icon="pulse-outline"
                  title={t('i18nSettings.noCallsInThisPeriod')}
                  hint={t('i18nSettings.afterTheAgentCompletesATrendsAppearHereAutomatically')}
                >
                  <Text style={styles.caption}>
                    {`• ${machine ? nameOf(machine) : t('i18nSettings.currentMachine')} · ${periodLabel}`}
                  </Text>
                </CenteredNotice>
              </SettingsCard>
            }
          >
            {(record) => <UsageReport record={record} />}
          </LoadedView>
        </View>
      ) : (
        <OnceMachinesKnown>
          <SettingsCard testID="usage-empty-no-machine">
            <CenteredNotice
              icon="desktop-outline"
              title={t('i18nSettings.noMachinesWithUsageYet')}
              hint={t('i18nSettings.startNorvoHostToRecordAndYourOwnKeys')}
            />
          </SettingsCard>
        </OnceMachinesKnown>
      )}
    </>
  );
}

function MachinePills({
  machines,
  machineId,
  onChoose,
}: {
  machines: readonly Machine[];
  machineId: string | undefined;
  onChoose: (machineId: string) => void;
}) {
  const { colors } = useUnistyles().theme;
  const localMachineId = useLocalMachineId();
  const isConnectionLost = useIsConnectionLost();
  return (
    <View style={styles.pills}>
      {machines.map((machine) => {
        const presence = machinePresence(machine, localMachineId, isConnectionLost);
        return (
          <ChoicePill
            key={machine.id}
            label={nameOf(machine)}
            leading={<StatusDot color={presence === 'online' ? colors.success : colors.textSecondary} />}
            selected={machine.id === machineId}
            disabled={presence === 'offline'}
            onPress={() => onChoose(machine.id)}
            testID={`usage-machine-${machine.id}`}
          />
        );
      })}
    </View>
  );
}

function hasNoTokens(record: LocalUsageRecord): boolean {
  return totalTokens(periodCounters(record)) <= 0;
}

/** A machine without a name is shown by the end of its id. */
function nameOf({ id, metadata }: Machine): string {
  return getMachineDisplayName({ id: id.slice(-ID_CHARS), metadata });
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
  tabs: { maxWidth: TABS_MAX_WIDTH },
  body: { gap: ui.space[3], minHeight: WAITING_MIN_HEIGHT },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
