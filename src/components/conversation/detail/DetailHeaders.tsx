/** The headers of the detail panel, for a persona and for a conversation that belongs to none. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useWobbaAvatarState } from '@/components/wobba/useWobbaAvatarState';
import { WobbaMascot } from '@/components/wobba/WobbaMascot';
import { useDeviceType, useIsLandscape } from '@/hooks/useDeviceClass';
import { useMachinePresence } from '@/hooks/useOutage';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import type { MachinePresence } from '@/sync/machines/machinePresence';
import { UNNAMED_WOBBA, type WobbaRecord } from '@/sync/personas/wobbaRecords';
import { projectWobbaWorkdirLabel } from '@/sync/personas/workspaces/locationLabels';
import { getSessionAvatarId, getSessionName } from '@/sync/session/sessionPresentation';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { composerConnectionStatus } from '../controls/useComposerStatus';
import { useReachedSessionStatus } from './useReachedSessionStatus';

const DOT_SIZE = 8;

export function ProfileHeader({ wobba, machineId }: { wobba: WobbaRecord; machineId: string }) {
  const { colors } = useUnistyles().theme;
  const state = useWobbaAvatarState(wobba);
  const presence = useMachinePresence(machineId);
  const name = wobba.name || UNNAMED_WOBBA;
  const color = wobba.color || colors.textSecondary;
  const workdir = projectWobbaWorkdirLabel(wobba, useSessionHomeDir(wobba.mainThreadId));
  return (
    <Header
      name={name}
      picture={
        <View role="img" aria-label={name} style={[styles.ring, { borderColor: color }]}>
          <WobbaMascot color={color} size={78} state={state} />
        </View>
      }
    >
      {!!workdir && (
        <Text numberOfLines={1} style={styles.workdir}>
          {workdir}
        </Text>
      )}
      <View style={styles.statusLine}>
        {presence && (
          <StatusDot
            size={DOT_SIZE}
            color={presence === 'online' ? colors.status.connected : colors.status.disconnected}
          />
        )}
        <Text style={styles.secondary}>{reachWord(presence)}</Text>
      </View>
    </Header>
  );
}

export function ConversationHeader({ session, kindLabel }: { session: Session; kindLabel: string }) {
  const { colors } = useUnistyles().theme;
  const status = useReachedSessionStatus(session);
  const { text, color, dotColor, isPulsing } = composerConnectionStatus(
    status,
    useSocketConnectionDetail(),
    colors,
  );
  return (
    <Header
      name={getSessionName(session)}
      picture={
        <Avatar id={getSessionAvatarId(session)} size={72} monochrome={!status.isConnected} flavor="norvo" />
      }
    >
      <View style={styles.statusLine}>
        <StatusDot size={DOT_SIZE} color={dotColor} isPulsing={isPulsing} />
        <Text numberOfLines={1} style={[styles.secondary, { color }]}>
          {text}
        </Text>
        <Text numberOfLines={1} style={styles.secondary}>
          {kindLabel}
        </Text>
      </View>
    </Header>
  );
}

/** A space keeps the height of the line until the machine is known. */
function reachWord(presence: MachinePresence | null): string {
  switch (presence) {
    case 'online':
      return t('i18nWobba.connected');
    case 'unknown':
      return t('status.reconnecting');
    case 'offline':
      return t('i18nWobba.computerOffline');
    case null:
      return ' ';
  }
}

function Header({ picture, name, children }: { picture: ReactNode; name: string; children: ReactNode }) {
  const isOnItsSide = useIsLandscape();
  const isPhone = useDeviceType() === 'phone';
  return (
    <View style={styles.header}>
      {/* On a phone in landscape, the picture would leave no room for the content. */}
      {!(isPhone && isOnItsSide) && picture}
      <Text numberOfLines={1} role="heading" aria-level={1} style={styles.name} testID="detail-name">
        {name}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    alignItems: 'center',
    gap: ui.space[1],
    paddingTop: ui.space[1],
    paddingHorizontal: ui.space[6],
    paddingBottom: ui.space[4],
  },
  ring: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 84,
    height: 84,
    borderWidth: 2,
    borderRadius: ui.radius.pill,
    overflow: 'hidden',
  },
  name: {
    ...ui.type.title,
    ...semiBoldText(),
    maxWidth: '100%',
    marginTop: ui.space[2],
    color: theme.colors.text,
  },
  workdir: { ...ui.type.caption, ...Typography.mono(), maxWidth: '100%', color: theme.colors.textSecondary },
  statusLine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], maxWidth: '100%' },
  secondary: { ...ui.type.secondary, flexShrink: 1, color: theme.colors.textSecondary },
}));
