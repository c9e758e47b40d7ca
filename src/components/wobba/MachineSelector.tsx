/** The machine whose personas and conversations show, and a plain list of the others to switch to. */

import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useAllMachines, useLocalMachineId } from '@/sync/store/machineHooks';
import { storage, useStorage } from '@/sync/store/storage';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { machineName } from '@/utils/machineName';
import { isMachineReachable } from '@/utils/machineUtils';
import { useMachineSwitchGoesHome } from './useMachineSwitchGoesHome';

const LIST_WIDTH = 300;

export function DrawerMachineSwitch({ onSwitched }: { onSwitched?: () => void }) {
  useMachineSwitchGoesHome(onSwitched);
  return <MachineSelector />;
}

export function MachineSelector() {
  const { colors } = useUnistyles().theme;
  const trigger = useRef<View>(null);
  const [open, setOpen] = useState(false);
  const machines = useAllMachines();
  const machineId = useWobbaMachineId();
  const localMachineId = useLocalMachineId();
  const chosen = machines.find(({ id }) => id === machineId);
  if (!chosen) return null;

  const choose = (id: string) => {
    setOpen(false);
    storage.getState().applyLocalSettings({ selectedMachineIdFilter: id });
  };
  return (
    <View style={styles.bar}>
      <PlainPressable
        ref={trigger}
        accessibilityLabel={t('i18nSession.chooseOtherMachine', { name: machineName(chosen) })}
        aria-expanded={open}
        onPress={() => setOpen(!open)}
        feedback="tint"
        style={styles.row}
        testID="machine-selector"
      >
        <MachineLine machine={chosen}>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={16} color={colors.textSecondary} />
        </MachineLine>
      </PlainPressable>
      <FloatingPopover visible={open} anchorRef={trigger} onClose={() => setOpen(false)} width={LIST_WIDTH}>
        <View style={styles.list}>
          {machines.map((machine) => {
            const reachable = isMachineReachable(machine, localMachineId);
            return (
              <PlainPressable
                key={machine.id}
                disabled={!reachable}
                onPress={() => choose(machine.id)}
                feedback="tint"
                style={styles.row}
              >
                <MachineLine machine={machine}>
                  {machine === chosen && <Icon name="checkmark" size={16} color={colors.textLink} />}
                </MachineLine>
              </PlainPressable>
            );
          })}
        </View>
      </FloatingPopover>
    </View>
  );
}

function MachineLine({ machine, children }: { machine: Machine; children: ReactNode }) {
  const { status } = useUnistyles().theme.colors;
  const reachable = useStorage(({ localMachineId }) => isMachineReachable(machine, localMachineId));
  return (
    <>
      <StatusDot size={7} color={reachable ? status.connected : status.disconnected} />
      <Text numberOfLines={1} style={styles.name}>
        {machineName(machine)}
      </Text>
      <Text style={styles.state}>{t(reachable ? 'status.online' : 'status.offline')}</Text>
      {children}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: { paddingHorizontal: ui.space[2], paddingTop: ui.space[1] },
  list: { padding: ui.space[1] },
  row: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  name: { ...ui.type.secondary, flex: 1, color: theme.colors.text },
  state: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
