/** Shown below a machine in a list if there is an update to offer or to follow. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { UpgradeRow } from './UpgradeRow';
import { useMachineUpdate } from './useMachineUpdate';

/** Aligns the text with that of the machine's row. */
const INSET = 56;

export function MachineUpdateItem({
  machineId,
  isLocal,
  isOnline,
}: {
  machineId: string;
  isLocal: boolean;
  isOnline: boolean;
}) {
  const update = useMachineUpdate(machineId, !isLocal);
  const { state, inFlight } = update;
  if (isLocal || !state?.target) return null;
  if (!state.updateAvailable && !inFlight && state.operation?.status !== 'failed') return null;
  return (
    <UpgradeRow
      state={state}
      update={update}
      isOnline={isOnline}
      showsChannel
      iconSize={ui.space[5]}
      style={styles.row}
      titleStyle={styles.title}
      subtitleStyle={ui.type.label}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { minHeight: ui.control.large, paddingLeft: INSET, paddingVertical: ui.space[2] },
  title: { color: theme.colors.textSecondary },
}));
