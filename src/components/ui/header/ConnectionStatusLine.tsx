import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { PlainPressable } from '../PlainPressable';
import { StatusDot } from '../StatusDot';
import { Text } from '../Text';
import { useMachineConnectionStatus } from './useMachineConnectionStatus';

export function ConnectionStatusLine({ testID = 'home-header-connection-status' }: { testID?: string }) {
  const { status: colors, ink } = useUnistyles().theme.colors;
  const { status } = useMachineConnectionStatus();
  const isDown = status === 'disconnected' || status === 'error';
  return (
    <PlainPressable
      onPress={isDown ? reconnect : undefined}
      style={styles.line}
      testID={testID}
      {...(isDown && dragRegionProps('none'))}
    >
      <StatusDot size={6} color={colors[status]} isPulsing={status === 'connecting'} />
      <Text numberOfLines={1} style={[styles.text, { color: ink.status[status] }]}>
        {isDown ? `${t(`status.${status}`)} · ${t('status.reconnect')}` : t(`status.${status}`)}
      </Text>
    </PlainPressable>
  );
}

/** The sign-in pages show this line too, and need no socket until the user has signed in. */
async function reconnect(): Promise<void> {
  const { apiSocket } = await import('@/sync/apiSocket');
  apiSocket.reconnectNow('manual');
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  text: { ...ui.type.caption, flexShrink: 1 },
});
