/**
 * The row above the composer: the state of the conversation, how full the model's context is, and how the agent works.
 */
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { QuotaPopover, type QuotaPopoverProps } from '@/components/models/quota/QuotaPopover';
import { TOUCH_ABOVE, touchGap } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { AgentInputProps, ComposerStatusLine } from './agentInputTypes';
import { composerControl } from './composerControl';
import { isEffortSet } from './efforts';
import { GitFilesButton } from './GitStatusBadge';

/** Memoized by content, since a new but mostly equal status is computed at every key. */
export const ComposerStatusRow = memo(function ComposerStatusRow({
  sessionId,
  status,
  quota,
  effort,
  isFast,
}: {
  sessionId?: string;
  status?: ComposerStatusLine | null;
  /** Null if there is no quota to show. */
  quota: QuotaPopoverProps | null;
  effort?: string | null;
  isFast: boolean;
}) {
  const context = status?.compressionInfo;
  return (
    <View style={styles.row}>
      <View style={styles.left}>
        {status && <ConnectionStatus status={status} />}
        {context && (
          <Text
            numberOfLines={1}
            style={[styles.context, { color: context.color }]}
            testID="agent-input-context-indicator"
          >
            {`• ${t('i18nSession.context')} ${context.text}`}
          </Text>
        )}
        {quota && <QuotaPopover {...quota} />}
      </View>
      <View style={styles.notes}>
        {isEffortSet(effort) && <Note>{t('i18nSession.reasoning', { effort })}</Note>}
        {isFast && <Note>{t('i18nSession.fast')}</Note>}
      </View>
      {sessionId && <GitFilesButton sessionId={sessionId} />}
    </View>
  );
}, plainDataEqual);

function ConnectionStatus({
  status: { text, color, dotColor, isPulsing, actionLabel, onPress },
}: {
  status: ComposerStatusLine;
}) {
  return (
    <PlainPressable onPress={onPress} style={styles.status} testID="agent-input-connection-status">
      <StatusDot color={dotColor} isPulsing={isPulsing} />
      <Text numberOfLines={1} style={[styles.text, { color }]}>
        {text}
      </Text>
      {!!actionLabel && (
        <Text style={[styles.text, styles.action, { color }]} testID="agent-input-connection-action">
          {actionLabel}
        </Text>
      )}
    </PlainPressable>
  );
}

function Note({ children }: { children: string }) {
  return (
    <Text numberOfLines={1} style={styles.text}>
      {children}
    </Text>
  );
}

/** The machine and the folder in which the agent works. */
export function MachinePathBox({
  machineName,
  onMachineClick,
  currentPath,
  onPathClick,
}: Pick<AgentInputProps, 'machineName' | 'onMachineClick' | 'currentPath' | 'onPathClick'>) {
  const hasMachine = machineName !== undefined && !!onMachineClick;
  const hasPath = !!currentPath && !!onPathClick;
  if (!hasMachine && !hasPath) return null;
  return (
    <View style={styles.box}>
      {hasMachine && (
        <PlaceChip icon="desktop-outline" onPress={onMachineClick}>
          {machineName ?? t('agentInput.noMachinesAvailable')}
        </PlaceChip>
      )}
      {hasPath && (
        <PlaceChip icon="folder-outline" onPress={onPathClick}>
          {currentPath}
        </PlaceChip>
      )}
    </View>
  );
}

function PlaceChip({
  icon,
  onPress,
  children,
}: {
  icon: IconName;
  onPress: () => void;
  children: ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable onPress={press} style={styles.place}>
      <Icon name={icon} size={14} color={textSecondary} />
      <Text numberOfLines={1} style={styles.placeName}>
        {children}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[1],
  },
  left: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    minWidth: 0,
  },
  status: { ...TOUCH_ABOVE, maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  text: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  context: { ...ui.type.caption, flexShrink: 0 },
  action: { flexShrink: 0, textDecorationLine: 'underline' },
  notes: { flexGrow: 1, flexShrink: 0, alignItems: 'flex-end' },
  box: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: touchGap(ui.control.compact, ui.space[1]),
    marginBottom: ui.space[2],
    padding: ui.space[1],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  place: { ...composerControl.chip, maxWidth: '100%', paddingHorizontal: ui.space[2] },
  placeName: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
