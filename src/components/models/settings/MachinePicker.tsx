/** Lets the user choose the machine whose models are configured. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { presenceWord } from '@/components/machines/machineTexts';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import type { MachinePresence } from '@/sync/machines/machinePresence';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const MENU_WIDTH = 280;

export type MachinePickerEntry = {
  id: string;
  name: string;
  presence: MachinePresence;
  /** Whether the app runs on this machine. */
  here: boolean;
};

export function MachinePicker({
  machines,
  machineId,
  onChange,
}: {
  machines: readonly MachinePickerEntry[];
  machineId: string | undefined;
  onChange: (machineId: string) => void;
}) {
  const { status, textSecondary } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const shown = machines.find(({ id }) => id === machineId) ?? machines[0];
  if (!shown) return null;
  return (
    <>
      <PlainPressable
        ref={anchor}
        accessibilityHint={t('modelV4.machineHint')}
        aria-expanded={isOpen}
        feedback="fill"
        onPress={() => setOpen(!isOpen)}
        style={styles.pill}
        testID="model-machine"
      >
        <StatusDot size={8} color={shown.presence === 'online' ? status.connected : status.disconnected} />
        <Text numberOfLines={1} style={styles.name}>
          {shown.name}
        </Text>
        <Icon name="chevron-down" size={16} color={textSecondary} />
      </PlainPressable>
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        width={MENU_WIDTH}
        placement="bottom-end"
        testID="model-machine-menu"
      >
        <View role="radiogroup" aria-label={t('modelV4.machineHint')} style={popoverListStyles.list}>
          <Text style={popoverListStyles.heading}>{t('modelV4.machineHint')}</Text>
          {machines.map((machine) => (
            <MenuRow
              key={machine.id}
              label={machine.name}
              hint={stateText(machine)}
              checked={machine === shown}
              disabled={machine.presence === 'offline'}
              onPress={() => {
                setOpen(false);
                onChange(machine.id);
              }}
              testID={`model-machine-${machine.id}`}
            />
          ))}
        </View>
      </FloatingPopover>
    </>
  );
}

function stateText({ presence, here }: MachinePickerEntry): string {
  if (presence === 'offline') return t('modelV4.machineOffline');
  if (presence === 'unknown') return presenceWord(presence);
  return t(here ? 'modelV4.thisMachine' : 'modelV4.online');
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    maxWidth: '100%',
    minHeight: ui.control.compact,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.groupped.card,
  },
  name: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
