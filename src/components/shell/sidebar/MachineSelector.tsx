/** Shows the machine whose personas and conversations are listed, and lets the user switch to another one. */
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { Fragment, type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useMachineBadge } from '@/components/decisions/useMachineBadge';
import { machineIcon } from '@/components/machines/machineIcon';
import { presenceWord } from '@/components/machines/machineTexts';
import { moveUser } from '@/components/navigation/backTrail';
import { navigatePeer } from '@/components/navigation/runConversationNav';
import { CountBadge } from '@/components/ui/CountBadge';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { clampPopoverSize, POPOVER_SIZES } from '@/components/ui/popover/overlayGeometry';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import type { PopoverPlacement } from '@/components/ui/popover/resolvePopoverPosition';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useIsConnectionLost } from '@/hooks/useOutage';
import { machineChosen } from '@/hooks/usePageMachine';
import { dragRegionProps } from '@/platform/desktopWindow';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { isMachineReachable, type MachinePresence, machinePresence } from '@/sync/machines/machinePresence';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { enginePort } from '@/sync/store/enginePort';
import { useAllMachines, useFromMachines, useLocalMachineId } from '@/sync/store/machineHooks';
import { useIsDataReady, useLocalSettingMutable } from '@/sync/store/settingsHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { listOfNamedMachine, machineSwitchHomeHref } from './machineSwitch';
import { useMachineSwitchGoesHome } from './useMachineSwitchGoesHome';

const DOT_SIZE = 7;
/**
 * Sets the order of the sections in `MachineList`, with the machines that are online first. The
 * list is built by filtering on these values, so a machine whose presence were missing here would
 * show up in no section at all.
 */
const PRESENCES: readonly MachinePresence[] = ['online', 'unknown', 'offline'];

/** The selector in its bar. After a switch, the app leaves pages of the previous machine. */
export function DrawerMachineSwitch({
  machineId,
  onSwitched,
}: {
  /**
   * Goes to `useMachineSwitchGoesHome` alone. The selector below isn't told about it and finds its
   * machines through its own hooks.
   */
  machineId?: string;
  onSwitched?: () => void;
}) {
  useMachineSwitchGoesHome(onSwitched, machineId);
  return <MachineBar />;
}

/**
 * Adds only the padding. Rendered without `DrawerMachineSwitch`, it lacks that component's hook,
 * and leaving a page is then up to `choose` in the selector.
 */
export function MachineBar() {
  return (
    <View style={styles.bar}>
      <MachineSelector />
    </View>
  );
}

/**
 * Two ids matter here and needn't agree. `chosenId` is the saved setting, which may be null, and
 * it decides what the closed row describes and which list row gets the checkmark.
 * `listedMachineId` is the machine whose personas are on screen, and it decides which machines
 * count as others for the badge and whether a choice has to lead home.
 */
export function MachineSelector({ placement = 'bottom-start' }: { placement?: PopoverPlacement }) {
  const { colors } = useUnistyles().theme;
  const trigger = useRef<View>(null);
  const [open, setOpen] = useState(false);
  const { width, maxHeight } = clampPopoverSize(
    useOverlayBounds('popover').frame,
    POPOVER_SIZES.machineSelector,
  );
  const localMachineId = useLocalMachineId();
  const [chosenId, setChosenId] = useLocalSettingMutable('selectedMachineIdFilter');
  // Runs on mount. While the local id is null, no machine equals it, so each one gets the remote
  // wording in its hint until the id arrives and the hooks render again.
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  const isConnectionLost = useIsConnectionLost();
  const { name, hint, isOnline, icon } = useFromMachines((machines) =>
    closedSelector(machines, chosenId, localMachineId, isConnectionLost),
  );
  const listedMachineId = useWobbaMachineId();
  // Filters and maps in one pass, since `flatMap` drops the empty arrays. With a listed, b
  // reachable and c unreachable, the result is just b. The badge on the closed row therefore
  // counts what waits on machines the user isn't looking at but could switch to.
  const others = useFromMachines((machines) =>
    machines.flatMap((machine) =>
      machine.id !== listedMachineId && isMachineReachable(machine, localMachineId) ? machine.id : [],
    ),
  );
  const badge = useMachineBadge(others);
  const isReady = useIsDataReady();
  const path = usePathname();
  const params = useGlobalSearchParams();

  // Closes the popover first, then does the whole switch inside `moveUser`. Each path of the
  // callback returns what kind of navigation took place: the result of `navigatePeer`,
  // 'dismissTo', or 'none' if the page stays.
  const choose = (id: string) => {
    setOpen(false);
    moveUser(() => {
      setChosenId(id);
      // Fires for each choice, even when the user picks the machine that was chosen already and
      // the setting keeps its value.
      machineChosen.emit();
      // Comes before the check for home, and ends the switch if it finds a list. `path` and
      // `params` stem from the render in which the user pressed, so they describe the page being
      // left.
      const list = listOfNamedMachine(path, params);
      if (list) return navigatePeer(router, list);
      // `useMachineSwitchGoesHome` would go there too, but only after the move has ended.
      const home = id === listedMachineId ? null : machineSwitchHomeHref(path, params);
      // The page stays if its own machine was picked, or if `machineSwitchHomeHref` gives no
      // address for it.
      if (!home) return 'none';
      router.dismissTo(home);
      return 'dismissTo';
    });
  };
  return (
    <>
      <PlainPressable
        ref={trigger}
        accessibilityLabel={
          name
            ? t('i18nSession.chooseOtherMachine', {
                name: [name, hint, ...(badge.count > 0 ? [waitingWords(badge.count)] : [])].join(', '),
              })
            : undefined
        }
        aria-expanded={open}
        disabled={!name}
        onPress={() => setOpen(!open)}
        feedback="select"
        style={[popoverListStyles.row, styles.row]}
        testID="machine-selector"
        {...dragRegionProps('none')}
      >
        <MachineLine
          isOnline={isOnline}
          icon={icon}
          name={name ?? t('i18nSession.chooseMachine')}
          hint={isReady ? hint : ''}
        >
          <CountBadge {...badge} />
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={16} color={colors.textSecondary} />
        </MachineLine>
      </PlainPressable>
      <FloatingPopover
        visible={open}
        anchorRef={trigger}
        onClose={() => setOpen(false)}
        width={width}
        maxHeight={maxHeight}
        placement={placement}
        testID="machine-list"
      >
        <MachineList chosenId={chosenId} onChoose={choose} />
      </FloatingPopover>
    </>
  );
}

/** Describes the chosen machine. If none is chosen, names the first one and counts those online. */
function closedSelector(
  machines: readonly Machine[],
  chosenId: string | null,
  localMachineId: string | null,
  isConnectionLost: boolean,
): { name?: string; hint: string; isOnline: boolean; icon: IconName } {
  // Stays undefined not only for a null id but also for a saved id that matches no machine in the
  // list. Both cases fall through to the count below.
  const chosen = machines.find(({ id }) => id === chosenId);
  const presenceOf = (machine: Machine) => machinePresence(machine, localMachineId, isConnectionLost);
  if (chosen) {
    const presence = presenceOf(chosen);
    return {
      name: machineLabel(chosen),
      hint: machineHint(chosen, localMachineId, presence),
      isOnline: presence === 'online',
      icon: machineIcon(chosen.metadata?.platform, chosen.id === localMachineId),
    };
  }
  // The name and the count are independent. With the first machine offline and two others online,
  // the closed row names the first, counts 2 and shows the connected dot. A lost connection
  // replaces the count in the hint, but not the name.
  const count = machines.filter((machine) => presenceOf(machine) === 'online').length;
  // Without machines, `name` is undefined and the count is 0. `MachineSelector` then disables its
  // trigger, drops the spoken label and shows the prompt to choose a machine instead of a name.
  return {
    name: machines[0] && machineLabel(machines[0]),
    hint: isConnectionLost ? presenceWord('unknown') : t('i18nSession.onlineCount', { count }),
    isOnline: count > 0,
    icon: 'hardware-chip-outline',
  };
}

/**
 * Presence picks a row's section, dot and hint, while `isMachineReachable` decides whether it can
 * be pressed. The latter isn't given the connection state, so the two are separate questions, and
 * a row is dimmed by reachability, not by its section.
 */
function MachineList({ chosenId, onChoose }: { chosenId: string | null; onChoose: (id: string) => void }) {
  const { colors } = useUnistyles().theme;
  const machines = useAllMachines();
  const listedMachineId = useWobbaMachineId();
  const localMachineId = useLocalMachineId();
  const isReachable = (machine: Machine) => isMachineReachable(machine, localMachineId);
  const isConnectionLost = useIsConnectionLost();
  // Empty sections are dropped before rendering, so that the divider, drawn from the second
  // section on, never leads the list. Two online machines and one offline give two headings,
  // counting 2 and 1, with one divider between them.
  const sections = PRESENCES.map((presence) => ({
    presence,
    listed: machines.filter(
      (machine) => machinePresence(machine, localMachineId, isConnectionLost) === presence,
    ),
  })).filter(({ listed }) => listed.length > 0);
  return (
    <View style={popoverListStyles.list}>
      {sections.map(({ presence, listed }, index) => (
        <Fragment key={presence}>
          {index > 0 && <View style={popoverListStyles.divider} />}
          <Text style={popoverListStyles.heading}>{`${presenceWord(presence)} · ${listed.length}`}</Text>
          {listed.map((machine) => (
            <PlainPressable
              key={machine.id}
              aria-selected={machine.id === chosenId}
              disabled={!isReachable(machine)}
              onPress={() => onChoose(machine.id)}
              feedback="select"
              style={[popoverListStyles.row, styles.row, !isReachable(machine) && styles.unreachable]}
              testID={`machine-${machine.id}`}
            >
              <MachineLine
                isOnline={presence === 'online'}
                icon={machineIcon(machine.metadata?.platform, machine.id === localMachineId)}
                name={machineLabel(machine)}
                hint={machineHint(machine, localMachineId, presence)}
              >
                {/* What waits on this machine shows at its personas. */}
                {machine.id !== listedMachineId && isReachable(machine) && <Waiting on={machine.id} />}
                {machine.id === chosenId && <Icon name="checkmark" size={16} color={colors.textLink} />}
              </MachineLine>
            </PlainPressable>
          ))}
        </Fragment>
      ))}
    </View>
  );
}

/**
 * A component of its own, because the rows are made in a loop and under a condition, where a hook
 * can't be called. Each instance asks for the badge of just one machine.
 */
function Waiting({ on }: { on: string }) {
  const badge = useMachineBadge([on]);
  if (badge.count === 0) return null;
  return (
    <View role="img" accessibilityLabel={waitingWords(badge.count)}>
      <CountBadge {...badge} />
    </View>
  );
}

/**
 * Shared by the trigger's spoken label and the badges in the list, so both word the count alike.
 */
const waitingWords = (count: number) => t('i18nWobba.pendingCount', { count });

/**
 * Used by the closed trigger and by each row of the list. It returns a fragment, so the dot, icon,
 * words and children are laid out directly by the row style of the pressable around them.
 */
function MachineLine({
  isOnline,
  icon,
  name,
  hint,
  children,
}: {
  /**
   * The dot has two colours only. Unknown and offline look the same, and the hint has to tell them
   * apart.
   */
  isOnline: boolean;
  icon: IconName;
  name: string;
  hint: string;
  children: ReactNode;
}) {
  const { status, textSecondary } = useUnistyles().theme.colors;
  return (
    <>
      <StatusDot size={DOT_SIZE} color={isOnline ? status.connected : status.disconnected} />
      <Icon name={icon} size={18} color={textSecondary} />
      <View style={popoverListStyles.words}>
        <Text numberOfLines={1} style={popoverListStyles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={popoverListStyles.hint}>
          {hint}
        </Text>
      </View>
      {children}
    </>
  );
}

/** Without its key, this device can't decrypt the machine's name. */
function machineLabel(machine: Machine): string {
  return machine.metadata ? getMachineDisplayName(machine) : t('thread.needsKey');
}

/**
 * The caller passes the presence it has already worked out, so the hint can't contradict the dot
 * or the section heading. While `localMachineId` is null, any machine is called remote.
 */
function machineHint(machine: Machine, localMachineId: string | null, presence: MachinePresence): string {
  const place = t(machine.id === localMachineId ? 'i18nSession.local' : 'i18nSession.remote');
  return `${place} · ${presenceWord(presence)}`;
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: ui.space[2], paddingTop: ui.space[1] },
  row: { minHeight: ui.control.large },
  unreachable: { opacity: 0.46 },
});
