/** Opens a machine's screen from its row. If that isn't possible, screen readers announce why. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openRemoteControl } from '@/components/remote/openRemoteControl';
import { remoteEntryReason, remoteEntryState } from '@/components/remote/remoteEntry';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { useMachineDaemonCapabilities } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { MACHINE_BUTTON_SLOP } from '../MachineRow';

export function RemoteControlRowButton({
  machine: { id, metadata },
  isReachable,
}: {
  machine: Machine;
  /**
   * Supplied by the row rather than read here, so this button and the update row below it work
   * from the same state.
   */
  isReachable: boolean;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const capabilities = useMachineDaemonCapabilities(id);
  // Missing metadata is reported as a failed decryption. Reachability and the daemon's
  // capabilities are passed as they are, and the decision is made in one place.
  const entry = remoteEntryState({
    platform: metadata?.platform,
    online: isReachable,
    decryptionFailed: !metadata,
    capabilities,
  });
  // Comes after the hooks, which must run on each render even if nothing is drawn.
  if (entry.kind === 'hidden') return null;
  // Each remaining kind other than available keeps the button visible but dimmed and without
  // effect. Its label then gives the reason, if there is one, in place of the usual title.
  const disabled = entry.kind !== 'available';
  return (
    <PlainPressable
      accessibilityLabel={remoteEntryReason(entry) ?? t('remoteControl.entryTitle')}
      disabled={disabled}
      hitSlop={MACHINE_BUTTON_SLOP}
      onPress={() => openRemoteControl(id)}
      style={[styles.button, disabled && styles.disabled]}
      testID={`machine-remote-control-${id}`}
    >
      <Icon name="tv-outline" size={20} color={textSecondary} />
    </PlainPressable>
  );
}

/**
 * The button has a fixed compact size, and hitSlop extends the area that reacts to touch beyond
 * it.
 */
const styles = StyleSheet.create({
  button: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
  },
  disabled: { opacity: 0.35 },
});
