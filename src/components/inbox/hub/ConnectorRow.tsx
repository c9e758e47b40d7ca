import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { hoverFill } from '@/components/ui/hoverFill';
import { Item } from '@/components/ui/Item';
import { Text } from '@/components/ui/Text';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ConnectorIcon } from '../ConnectorIcon';
import { AppleHealthIcon } from '../device/AppleHealthBadge';

const ICON_SIZE = 36;

export type ConnectorRowProps = {
  entry: ConnectorEntry;
  subtitle: string;
  /** What it says in place of an action. */
  state: { text: string; tone: 'good' | 'quiet' | 'warning' };
  busy: boolean;
  onPress: (entry: ConnectorEntry) => void;
  onResume: (sourceId: string) => void;
  onMount: (source: { sourceId: string; name: string }) => void;
};

/** One entry of the catalogue, with at most one thing to do about it. */
export const ConnectorRow = memo(function ConnectorRow({
  entry,
  subtitle,
  state,
  busy,
  onPress,
  ...actions
}: ConnectorRowProps) {
  const { colors } = useUnistyles().theme;
  const { id, name, icon, backing } = entry;
  const isHealth = backing.kind === 'device' && backing.capability === 'health';
  const press = () => onPress(entry);
  const action = busy ? undefined : rowAction(entry, { ...actions, press });
  const end = busy ? (
    <ActivityIndicator size="small" color={colors.textSecondary} />
  ) : (
    <Text numberOfLines={1} style={[styles.state, styles[state.tone]]}>
      {state.text}
    </Text>
  );
  return (
    <View style={styles.row}>
      <Item
        title={name}
        titleLines={1}
        subtitle={subtitle}
        subtitleLines={2}
        leftElement={
          isHealth ? (
            <AppleHealthIcon size={ICON_SIZE} />
          ) : (
            <ConnectorIcon {...icon} size={ICON_SIZE} fallbackIcon="extension-puzzle-outline" />
          )
        }
        leftElementSize={ICON_SIZE}
        rightElement={action ? undefined : end}
        showChevron={false}
        onPress={press}
        style={styles.words}
        pressableStyle={styles.clear}
        testID={`connector-${id}`}
      />
      {/* Beside the row: screen readers can't reach a button within another. */}
      {action && (
        <View style={styles.action}>
          <Button
            label={action.label}
            accessibilityLabel={`${action.label}: ${name}`}
            size="compact"
            variant="ghost"
            textStyle={styles.actionLabel}
            onPress={action.run}
            testID={`connector-action-${id}`}
          />
        </View>
      )}
    </View>
  );
});

function rowAction(
  { name, state, unmounted, backing }: ConnectorEntry,
  { press, onResume, onMount }: Pick<ConnectorRowProps, 'onResume' | 'onMount'> & { press: () => void },
): { label: string; run: () => void } | undefined {
  if (state === 'available' && backing.kind !== 'device') {
    const label = backing.kind === 'subscription' ? backing.actionLabel : null;
    return { label: label || t('connectors.connect'), run: press };
  }
  if (backing.kind !== 'inbox-instance') return undefined;
  const { sourceId } = backing;
  if (state === 'paused') {
    return { label: t('inbox.sourceActionResumeShort'), run: () => onResume(sourceId) };
  }
  if (unmounted) return { label: t('inbox.mountAction'), run: () => onMount({ sourceId, name }) };
  return undefined;
}

const styles = StyleSheet.create((theme) => ({
  // Under the pointer it is one row, with its button.
  row: { flexDirection: 'row', alignItems: 'center', ...hoverFill(theme.colors.surfaceRipple) },
  clear: { backgroundColor: 'transparent' },
  words: { flex: 1, minWidth: 0 },
  action: { flexShrink: 0, paddingRight: ui.space[2] },
  actionLabel: { color: theme.colors.textLink },
  state: { ...ui.type.label },
  good: { color: theme.colors.success },
  quiet: { color: theme.colors.textSecondary },
  warning: { color: theme.colors.warning },
}));
