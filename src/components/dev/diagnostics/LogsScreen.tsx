/** The app's debug log, updated live. */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Text } from '@/components/ui/Text';
import { VirtualList, type VirtualListHandle } from '@/components/ui/VirtualList';
import { useWindowValue } from '@/hooks/useWindowValue';
import { Modal } from '@/modal';
import { lightTheme } from '@/theme/lightTheme';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { log } from '@/utils/debugLog';
import { devColors } from '../devColors';

/** After this delay, the new lines have been laid out. */
const SCROLL_AFTER_MS = 100;
/**
 * The list's estimate for a row is twice this, 32 points, since a row also has vertical padding
 * and a long line wraps. The real heights may differ.
 */
const LINE_HEIGHT = 16;
/** On a phone in landscape, the actions would leave no room for the lines below them. */
const SHORT_WINDOW = 500;
/**
 * Applies only when the actions stand beside the lines. The panel then takes the remaining width,
 * up to its own maximum.
 */
const ACTIONS_WIDTH = 320;
/** The panel is white in every theme. */
const PANEL = lightTheme.colors;

/**
 * Data flows in a circle: the actions read or change `log`, and its change notification brings the
 * new lines back through useLogLines. No action edits the displayed lines directly. The list is
 * mounted only while there are lines, so its ref is null for an empty log.
 */
export function LogsScreen() {
  const lines = useLogLines();
  const count = lines.length;
  const list = useRef<VirtualListHandle>(null);
  // Both conditions are needed. A window of 800 by 360 puts the actions beside the lines. One of
  // 360 by 400 is short but upright, and one of 1200 by 800 is wide but tall enough, so both keep
  // the actions on top.
  const isBeside = useWindowValue(({ width, height }) => height < SHORT_WINDOW && width > height);
  // Runs on mount and whenever the number of lines changes, so opening the screen also jumps to
  // the newest line. A timer can fire after the log was cleared or the screen was closed, and the
  // optional call then does nothing.
  useEffect(() => {
    // The next line must not cancel this timer, or a busy log would never scroll.
    if (count > 0) setTimeout(() => void list.current?.scrollToEnd({ animated: false }), SCROLL_AFTER_MS);
  }, [count]);

  return (
    <View style={[styles.page, isBeside && styles.sideways]} testID="screen-dev-logs">
      <View style={isBeside && styles.actions}>
        <ItemGroup title={`Logs (${count})`}>
          <Item
            title="Add Test Log"
            subtitle="Add a test log entry with timestamp"
            icon={<RowIcon name="add-circle-outline" color={devColors.green} />}
            showChevron={false}
            onPress={() => log.log(`Test log entry at ${new Date().toLocaleTimeString()}`)}
            testID="dev-logs-add"
          />
          <Item
            title="Copy All Logs"
            icon={<RowIcon name="copy-outline" color={devColors.blue} />}
            disabled={count === 0}
            showChevron={false}
            onPress={() => void copyAll()}
            testID="dev-logs-copy"
          />
          <Item
            title="Clear All Logs"
            icon={<RowIcon name="trash-outline" color={devColors.red} />}
            destructive
            disabled={count === 0}
            showChevron={false}
            onPress={() => void clearAll()}
            testID="dev-logs-clear"
          />
        </ItemGroup>
      </View>
      <View style={[styles.below, isBeside && styles.beside]}>
        <View style={styles.panel}>
          {count > 0 ? (
            <VirtualList
              ref={list}
              rows={lines.map((line, position) => ({ line, position }))}
              keyOf={({ position }) => String(position)}
              renderRow={({ line }) => <Text style={styles.line}>{line}</Text>}
              estimatedRowHeight={2 * LINE_HEIGHT}
              testID="dev-logs-lines"
            />
          ) : (
            <View style={styles.empty}>
              <Icon name="document-text-outline" size={48} color={devColors.grey} />
              <Text style={styles.emptyTitle}>No logs yet</Text>
              <Text style={styles.emptyHint}>Logs will appear here as they are generated</Text>
            </View>
          )}
        </View>
      </View>
    </View>
  );
}

/**
 * Mirrors the log in React state for as long as the screen is mounted.
 */
function useLogLines(): readonly string[] {
  // The function is passed without being called, so React runs it for the first render instead of
  // on each one. React calls it detached from `log`, so getLogs must not rely on `this`.
  const [lines, setLines] = useState(log.getLogs);
  // A layout effect, because the first frame would otherwise show an empty log.
  useLayoutEffect(() => {
    // Fills an empty log once, on mount. After the user clears the log, the screen stays empty
    // until something else is logged.
    if (log.getCount() === 0) {
      log.log('Logger initialized');
      log.log('Sample debug message');
      log.log('Application started successfully');
    }
    // React ignores an update with the identical array, so the screen follows the log only if
    // getLogs returns a new array after a change.
    const update = () => setLines(log.getLogs());
    // The listener isn't registered yet, so this call picks up the sample lines above and whatever
    // was logged since the first render.
    update();
    // The result of onChange becomes the effect's cleanup, which React calls on unmount. It must
    // therefore be the function that ends the subscription.
    return log.onChange(update);
  }, []);
  return lines;
}

/**
 * Reads the log at the moment of the press instead of using the rendered lines. The button is
 * disabled at zero lines, so the check for an empty log matters when the log was emptied after the
 * last render.
 */
async function copyAll(): Promise<void> {
  const lines = log.getLogs();
  if (lines.length === 0) return Modal.alert('No Logs', 'There are no logs to copy');
  if ((await copyTextToClipboard(lines.join('\n'))) === 'copied') {
    Modal.alert('Copied', `${lines.length} log entries copied to clipboard`);
  } else Modal.alert('Error', 'Failed to copy to clipboard');
}

async function clearAll(): Promise<void> {
  const options = { confirmText: 'Clear', destructive: true };
  // Without a confirmation nothing happens. No state is set here either: the displayed lines
  // change when `log` calls the listener registered in useLogLines.
  if (await Modal.confirm('Clear Logs', 'Are you sure you want to clear all logs?', options)) log.clear();
}

/**
 * `beside` follows `below` in the style array, so its width and alignment win. In a row, a width
 * of 100% would compete with the actions, and centring would stop the panel from filling the
 * height.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  sideways: { flexDirection: 'row' },
  actions: { width: ACTIONS_WIDTH },
  beside: { width: 'auto', alignSelf: 'stretch' },
  // As wide as the group above.
  below: {
    flex: 1,
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    padding: ui.space[4],
  },
  panel: {
    flex: 1,
    borderRadius: ui.radius.card,
    overflow: 'hidden',
    backgroundColor: PANEL.surface,
  },
  line: {
    ...Typography.mono(),
    fontSize: ui.type.caption.fontSize,
    lineHeight: LINE_HEIGHT,
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: PANEL.divider,
    color: PANEL.text,
  },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: ui.space[2] },
  emptyTitle: { ...ui.type.body, color: PANEL.textSecondary },
  emptyHint: { ...ui.type.secondary, color: PANEL.textSecondary },
}));
