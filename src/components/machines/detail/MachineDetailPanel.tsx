/** The details of one of the user's machines: its status, its sessions and its actions. */
import { router, Stack, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { touchGap } from '@/components/ui/hitArea';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { StatusText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useMachinePresence } from '@/hooks/useOutage';
import { usePullToRefresh } from '@/hooks/usePullToRefresh';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { getSessionName, getSessionSubtitle } from '@/sync/session/sessionPresentation';
import { enginePort } from '@/sync/store/enginePort';
import { useIsMachineOnline, useLocalMachineId, useMachine } from '@/sync/store/machineHooks';
import { useAllSessions } from '@/sync/store/sessionHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { presenceWord } from '../machineTexts';
import { refreshMachines } from '../refreshMachines';
import { MachineUpdateSection } from '../update/MachineUpdateSection';
import { MachineDiagnostics } from './MachineDiagnostics';
import { MachineLauncher } from './MachineLauncher';
import { machineKnownPaths, machineRecentSessions } from './machineDetailModel';
import { getMachineSettingsLinks } from './machineSettingsLinks';
import { RemoteControlEntry } from './RemoteControlEntry';
import { useMachineDetailActions } from './useMachineDetailActions';

/** This text is the same in every language. */
const CURRENT_MACHINE = 'This is the current machine.';
const HEADER_HIT_SLOP = 10;

export type MachineDetailPanelProps = {
  /** By default, the machine named by the address. */
  machineId?: string;
  /** Whether it is shown within another page, which has a header of its own. */
  embedded?: boolean;
  /** Closes the embedded panel if its machine is removed. */
  onBack?: () => void;
};

export function MachineDetailPanel({
  machineId: givenId,
  embedded = false,
  onBack,
}: MachineDetailPanelProps) {
  const { id: routeId } = useLocalSearchParams<{ id?: string }>();
  const machine = useMachine(givenId ?? routeId);
  const isDataReady = useIsDataReady();
  useEffect(() => enginePort.ensureLocalMachineId(), []);

  if (machine) {
    return (
      <MachinePage
        key={machine.id}
        machine={machine}
        embedded={embedded}
        onLeave={embedded ? onBack : undefined}
      />
    );
  }
  return (
    <View style={styles.page}>
      {!embedded && <Stack.Screen options={{ title: '' }} />}
      {isDataReady ? (
        <CenteredNotice icon={null} hint={t('i18nOther.machineMissing')} testID="machine-missing" />
      ) : (
        <CenteredNotice />
      )}
    </View>
  );
}

function MachinePage({
  machine,
  embedded,
  onLeave,
}: {
  machine: Machine;
  embedded: boolean;
  onLeave: (() => void) | undefined;
}) {
  const { bottom } = useSafeAreaInsets();
  const { colors } = useUnistyles().theme;
  const { id, metadata } = machine;
  const isLocal = isLocalMachineTarget(id, useLocalMachineId());
  const isReachable = useIsMachineOnline(id) === true;
  const sessions = useAllSessions();
  const recent = machineRecentSessions(sessions, id);
  const openSession = useNavigateToSession();
  const { refreshControl, refreshButton } = usePullToRefresh(refreshMachines);
  const actions = useMachineDetailActions(id, onLeave);
  const isSignedIn = useIsSignedIn();

  return (
    <>
      {!embedded && (
        <Stack.Screen
          options={{
            headerTitle: () => <MachineTitle machine={machine} />,
            headerRight: () => (
              <View style={styles.headerButtons}>
                {refreshButton}
                {/* The account keeps the name. */}
                {metadata && isSignedIn && (
                  <IconButton
                    icon="pencil-outline"
                    label={t('i18nOther.renameMachine')}
                    hitSlop={HEADER_HIT_SLOP}
                    color={colors.header.tint}
                    disabled={actions.renaming}
                    onPress={() => void actions.rename()}
                    testID="machine-rename"
                  />
                )}
              </View>
            ),
          }}
        />
      )}
      <ScreenScroll
        keyboard
        refreshControl={refreshControl}
        style={[styles.page, embedded && isMacTauri() && styles.translucent]}
        contentContainerStyle={{ paddingBottom: bottom + ui.space[6] }}
        testID="machine-detail"
      >
        {metadata ? (
          <>
            <RemoteControlEntry machineId={id} platform={metadata.platform} isReachable={isReachable} />
            <ItemGroup title={t('machine.deviceSettings')}>
              {getMachineSettingsLinks(id, { platform: metadata.platform, isLocal }).map((link) => (
                <Item
                  key={link.key}
                  title={link.title}
                  subtitle={link.subtitle}
                  icon={<RowIcon name={link.icon} />}
                  onPress={() => router.push(link.href)}
                  testID={`machine-settings-${link.key}`}
                />
              ))}
            </ItemGroup>
            <MachineUpdateSection machineId={id} isLocal={isLocal} isOnline={isReachable} />
            <MachineLauncher
              key={id}
              paths={machineKnownPaths(sessions, id)}
              homeDir={metadata.homeDir}
              isReachable={isReachable}
              starting={actions.starting}
              onStart={(path) => void actions.startSession(path)}
            />
          </>
        ) : (
          <ItemGroup>
            <Item
              title={t('i18nOther.decryptDeviceFailed')}
              subtitle={t('i18nOther.deviceKeyHint')}
              icon={<RowIcon name="lock-closed-outline" color={colors.warning} />}
            />
          </ItemGroup>
        )}
        {recent.length > 0 && (
          <ItemGroup title={t('machine.recentSessions')} testID="machine-recent">
            {recent.map((session) => (
              <Item
                key={session.id}
                title={getSessionName(session)}
                titleLines={1}
                subtitle={getSessionSubtitle(session)}
                subtitleLines={1}
                onPress={() => openSession(session.id)}
              />
            ))}
          </ItemGroup>
        )}
        <MachineDiagnostics machine={machine} isReachable={isReachable} />
        <ItemGroup>
          <Item
            title={t('machine.deleteMachine')}
            titleStyle={[styles.delete, isLocal && styles.undeletable]}
            subtitle={isLocal ? CURRENT_MACHINE : undefined}
            disabled={isLocal}
            loading={actions.removing}
            showChevron={false}
            onPress={() => void actions.remove()}
            testID="machine-delete"
          />
        </ItemGroup>
      </ScreenScroll>
    </>
  );
}

function MachineTitle({ machine }: { machine: Machine }) {
  const { colors } = useUnistyles().theme;
  const presence = useMachinePresence(machine.id);
  const isPhone = machine.metadata?.platform.startsWith('android');
  return (
    <View style={styles.title}>
      <View style={styles.titleLine}>
        <Icon
          name={isPhone ? 'phone-portrait-outline' : 'desktop-outline'}
          size={ui.space[5]}
          color={colors.header.tint}
        />
        <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
          {machine.metadata ? getMachineDisplayName(machine) : t('i18nOther.importDeviceKey')}
        </Text>
      </View>
      <StatusText
        hasDot
        tone={presence === 'online' ? 'good' : 'off'}
        textStyle={styles.status}
        testID="machine-status"
      >
        {presenceWord(presence)}
      </StatusText>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  // The desktop window's own background shows through, as in the page around it.
  translucent: { backgroundColor: 'transparent' },
  headerButtons: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: touchGap(ui.control.compact, ui.space[2]),
  },
  title: { flex: 1, alignItems: 'center' },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  name: { ...ui.type.heading, ...semiBoldText(), flexShrink: 1, color: theme.colors.header.tint },
  status: ui.type.caption,
  delete: { textAlign: 'center', color: theme.colors.ink.warningCritical },
  undeletable: { color: theme.colors.textSecondary },
}));
