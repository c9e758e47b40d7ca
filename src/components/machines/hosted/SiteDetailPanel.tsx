/** A site's address and machine, with maintenance commands for when the machine's agent doesn't respond. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { StatusText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import {
  type HostedMachine,
  isServing,
  type SiteInvocation,
  siteAccessLabel,
} from '@/sync/machines/hostedMachines';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { refreshMachines } from '../refreshMachines';
import { askMachineName } from '../renameMachine';
import { SiteLink } from './HostedMachineRow';
import { RESTART_TARGETS, restartTargetLabel, useSiteMaintenance } from './useSiteMaintenance';

const NAME_ID_LENGTH = 8;
const LINE_ID_LENGTH = 12;

export function SiteDetailPanel({ machine }: { machine: HostedMachine }) {
  return (
    <ScreenScroll contentContainerStyle={styles.scroll}>
      <ContentColumn>
        <SettingsSection title={t('site.site')}>
          <Surface tone="grouped" style={styles.card}>
            <SiteLink machine={machine} />
            <Text style={styles.line}>
              {[siteAccessLabel(machine), `${machine.diskGiB} GiB`, machine.regionId]
                .filter(Boolean)
                .join(' · ')}
            </Text>
          </Surface>
        </SettingsSection>
        <SettingsSection title={t('site.machine')}>
          <Surface tone="grouped" style={styles.card}>
            {machine.machineId ? (
              <LinkedMachine machineId={machine.machineId} sitePrefix={machine.sitePrefix} />
            ) : (
              <Text style={styles.line}>
                {machine.agentBound ? t('site.machineInfoUnsupported') : t('site.agentNotBound')}
              </Text>
            )}
          </Surface>
        </SettingsSection>
        <Maintenance siteId={machine.id} isServing={isServing(machine)} />
      </ContentColumn>
    </ScreenScroll>
  );
}

function LinkedMachine({ machineId, sitePrefix }: { machineId: string; sitePrefix: string }) {
  const machine = useMachine(machineId);
  const { run, busy } = useAction({ key: machineId });
  const { displayName, host, platform } = machine?.metadata ?? {};
  const rename = async () => {
    const save = await askMachineName(machineId, {
      title: t('site.renameMachine'),
      hint: t('site.renameHint'),
      placeholder: sitePrefix,
    });
    if (save) await run(save, { failureTitle: t('site.renameFailed'), onDone: refreshMachines });
  };
  return (
    <>
      <View style={styles.machine}>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name} testID="site-machine-name">
            {displayName || host || machineId.slice(0, NAME_ID_LENGTH)}
          </Text>
          <Text style={styles.line}>{platform || machineId.slice(0, LINE_ID_LENGTH)}</Text>
        </View>
        <Button
          label={t('common.rename')}
          variant="secondary"
          size="compact"
          disabled={!machine?.metadata}
          loading={busy}
          onPress={() => void rename()}
          testID="site-rename"
        />
      </View>
      <Text style={styles.line}>{t('site.displayNameHint')}</Text>
    </>
  );
}

/** The result of a command stays visible even if the site has stopped meanwhile. */
function Maintenance({ siteId, isServing }: { siteId: string; isServing: boolean }) {
  const { busy, isBusy, shown, probe, restart, reboot } = useSiteMaintenance(siteId);
  const button = (key: string, label: string, onPress: () => Promise<unknown>, isCritical = false) => (
    <Button
      key={key}
      label={label}
      variant="secondary"
      disabled={busy}
      loading={isBusy(key)}
      onPress={() => void onPress()}
      textStyle={isCritical && styles.critical}
      testID={`site-${key}`}
    />
  );
  return (
    <>
      {isServing && (
        <SettingsSection title={t('site.maintenance')}>
          <Surface tone="grouped" style={styles.maintenance}>
            <Text style={styles.line}>{t('site.maintenanceHint')}</Text>
            <View style={styles.buttons}>{button('probe', t('site.checkStatus'), probe)}</View>
            <Text style={styles.caption}>{t('site.restartServices')}</Text>
            <View style={styles.buttons}>
              {RESTART_TARGETS.map((target) =>
                button(`restart-${target}`, restartTargetLabel(target), () => restart(target)),
              )}
            </View>
            <View style={styles.buttons}>{button('reboot', t('site.forceRebootHost'), reboot, true)}</View>
          </Surface>
        </SettingsSection>
      )}
      {shown && (
        <SettingsSection title={t('site.operationResult', { operation: shown.operation })}>
          <Surface tone="grouped" style={styles.card} testID="site-result">
            <Result result={shown.result} />
          </Surface>
        </SettingsSection>
      )}
    </>
  );
}

function Result({ result }: { result: SiteInvocation }) {
  if (result.state === 'running') {
    return (
      <View style={styles.running}>
        <ActivityIndicator size="small" />
        <Text style={styles.line}>{t('site.executing')}</Text>
      </View>
    );
  }
  return (
    <>
      <StatusText
        tone={result.state === 'succeeded' ? 'good' : 'error'}
        numberOfLines={0}
        textStyle={styles.outcome}
      >
        {outcome(result)}
      </StatusText>
      {!!result.errorMessage && <Text style={styles.line}>{result.errorMessage}</Text>}
      {!!result.output && (
        <Text selectable style={styles.output}>
          {result.output}
        </Text>
      )}
    </>
  );
}

function outcome({ state, exitCode }: SiteInvocation): string {
  if (state === 'succeeded') return t('site.succeeded');
  return state === 'failed' ? t('site.failedWithExitCode', { code: exitCode }) : t('site.resultUnknown');
}

const styles = StyleSheet.create((theme) => ({
  scroll: { paddingTop: ui.space[4], paddingBottom: ui.space[8] },
  card: { gap: ui.space[1] },
  maintenance: { gap: ui.space[3] },
  line: { ...ui.type.secondary, color: theme.colors.textSecondary },
  caption: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  outcome: { ...ui.type.body, ...semiBoldText() },
  critical: { color: theme.colors.ink.warningCritical },
  machine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  texts: { flex: 1, minWidth: 0 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[2], rowGap: ui.space[3] },
  running: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  output: { ...ui.type.code, ...Typography.mono(), color: theme.colors.text },
}));
