/** Technical details that help to find out why a machine doesn't respond. */
import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { StatusText } from '@/components/ui/StatusText';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { Typography } from '@/theme/typography';
import { machineLiveness, readHostState } from './machineDetailModel';

type Fact = {
  title: string;
  value: string | number | undefined;
  /** Whether the value is shown in a monospaced font, below its title. */
  isCode?: boolean;
};

export function MachineDiagnostics({ machine, isReachable }: { machine: Machine; isReachable: boolean }) {
  const [isOpen, setIsOpen] = useState(false);
  const liveness = machineLiveness(machine, isReachable);
  const state = <StatusText tone={liveness === 'likely alive' ? 'good' : 'error'}>{liveness}</StatusText>;
  return (
    <ItemGroup title={t('machine.diagnostics')} testID="machine-diagnostics">
      <Item
        title={isOpen ? t('machine.hideDiagnostics') : t('machine.showDiagnostics')}
        icon={<RowIcon name={isOpen ? 'chevron-down' : 'chevron-forward'} />}
        rightElement={!isOpen && machine.metadata && state}
        expanded={isOpen}
        showChevron={false}
        onPress={() => setIsOpen(!isOpen)}
        testID="machine-diagnostics-toggle"
      />
      {isOpen && machine.metadata && <Item title={t('machine.status')} rightElement={state} />}
      {isOpen &&
        factsOf(machine).map(({ title, value, isCode }) =>
          value ? (
            <Item
              key={title}
              title={title}
              subtitle={String(value)}
              subtitleStyle={isCode && styles.code}
              copy={String(value)}
              showChevron={false}
            />
          ) : null,
        )}
    </ItemGroup>
  );
}

function factsOf(machine: Machine): Fact[] {
  const { id, metadata, metadataVersion, hostStateVersion, activeAt } = machine;
  const idFact: Fact = { title: t('machine.machineId'), value: id, isCode: true };
  if (!metadata) {
    return [idFact, { title: t('i18nOther.encryptionStatus'), value: t('i18nOther.encryptedMetadata') }];
  }
  const { pid, httpPort, startTime, startedWithCliVersion } = readHostState(machine);
  return [
    { title: t('machine.lastKnownPid'), value: pid, isCode: true },
    { title: t('machine.lastKnownHttpPort'), value: httpPort, isCode: true },
    { title: t('machine.startedAt'), value: startTime && formatMoment(startTime) },
    { title: t('machine.cliVersion'), value: startedWithCliVersion, isCode: true },
    { title: t('machine.hostStateVersion'), value: String(hostStateVersion) },
    { title: t('machine.host'), value: metadata.host || id },
    idFact,
    { title: t('machine.username'), value: metadata.username },
    { title: t('machine.homeDirectory'), value: metadata.homeDir, isCode: true },
    { title: t('machine.platform'), value: metadata.platform },
    { title: t('machine.architecture'), value: metadata.arch },
    {
      title: t('machine.lastSeen'),
      value: activeAt ? formatMoment(activeAt) : t('machine.never'),
    },
    { title: t('machine.metadataVersion'), value: String(metadataVersion) },
  ];
}

const styles = StyleSheet.create({ code: { ...Typography.mono() } });
