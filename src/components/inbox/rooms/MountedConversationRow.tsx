/** A conversation with the sources that are mounted in it. */
import { useState } from 'react';
import { LayoutAnimation, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import {
  aggregateHealth,
  distinctPlatforms,
  MOUNTED_CHIPS_FOLD_THRESHOLD,
  type MountedSources,
  mountedConversationTitle,
  mountedSourceLabel,
  type SourceHealth,
  sourceHealth,
} from '@/sync/inbox/mountedConversations';
import type { InboxSourceSession } from '@/sync/ops/inboxSources';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';

export type MountedConversationRowProps = {
  conversationTitle: string | undefined;
  /**
   * The row reads the first source without a check, so the list must hold at least one.
   */
  sources: MountedSources;
  /**
   * Undefined while no state is known for the source; the row hands that on to the health
   * functions as it is.
   */
  statusOf: (source: string) => string | undefined;
  platformOf: (source: string) => string | undefined;
  /** Whether the machine is changing the source. */
  isChanging: (source: string) => boolean;
  onOpen: () => void;
  onSourcePress: (row: InboxSourceSession) => void;
  onUnmount: () => void;
  /**
   * Without it the row shows neither the button for a move nor its spinner, whatever migrating
   * says.
   */
  onMigrate?: () => void;
  /** A move of the first source is running. */
  migrating: boolean;
  showDivider?: boolean;
};

/**
 * Shows the conversation on one line with its actions, and its sources as chips below. Many
 * sources are folded behind a summary with their joint health, while a few are shown directly.
 * Apart from the folding it keeps no state; its presses go to the callbacks.
 */
export function MountedConversationRow({
  conversationTitle,
  sources,
  statusOf,
  platformOf,
  isChanging,
  onOpen,
  onSourcePress,
  onUnmount,
  onMigrate,
  migrating,
  showDivider = true,
}: MountedConversationRowProps) {
  const { colors } = useUnistyles().theme;
  // Matters only while the row folds. If the sources drop to the threshold, the chips show
  // regardless, and the old value applies again if their number grows once more.
  const [isUnfolded, setUnfolded] = useState(false);
  // The first source names the row in the test IDs, so these change if another source takes the
  // first place.
  const id = sources[0].source;
  const title = mountedConversationTitle(conversationTitle, sources);
  // The threshold itself still counts as few: that many sources show as chips at once, and one
  // more brings the summary.
  const folds = sources.length > MOUNTED_CHIPS_FOLD_THRESHOLD;
  // The animation must be configured before the state changes, because it applies to the next
  // layout. It covers the chips that appear and the rows that move below them.
  const toggle = () => {
    // Browsers ignore this.
    LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
    setUnfolded(!isUnfolded);
  };
  // One health for all the sources, so that a folded row can still show that something is wrong.
  // The chips work out theirs one by one from the same statusOf.
  const health = aggregateHealth(sources.map(({ source }) => statusOf(source)));
  // Two platforms "A" and "B" give "A / B". If no name is known the result is "", and the summary
  // then uses the text with the count alone.
  const platforms = distinctPlatforms(sources, platformOf).join(' / ');
  const count = sources.length;

  // Opening is offered twice, by the head and by the chevron. The actions' labels include the
  // title, so that a screen reader can tell the same button in different rows apart. During a move
  // the spinner takes the button's place, which also prevents a second press.
  return (
    <View style={[styles.row, showDivider && styles.divided]} testID={`inbox-mount-${id}`}>
      <View style={styles.line}>
        <PlainPressable onPress={onOpen} style={styles.head} testID={`inbox-mount-open-${id}`}>
          <View style={styles.tile}>
            <Icon name="chatbubbles-outline" size={20} color={colors.textSecondary} />
          </View>
          <Text numberOfLines={1} style={styles.title} testID={`inbox-mount-title-${id}`}>
            {title}
          </Text>
        </PlainPressable>
        {onMigrate &&
          (migrating ? (
            <View style={styles.busy} testID={`inbox-mount-migrate-${id}`}>
              <ActivityIndicator size="small" color={colors.textSecondary} />
            </View>
          ) : (
            <IconButton
              icon="cloud-upload-outline"
              label={t('common.labelled', { label: t('connectorMigration.moveToSite'), value: title })}
              color={colors.textSecondary}
              onPress={onMigrate}
              testID={`inbox-mount-migrate-${id}`}
            />
          ))}
        <IconButton
          icon="unlink-outline"
          label={t('common.labelled', { label: t('inbox.sourceUnbindAction'), value: title })}
          color={colors.textSecondary}
          onPress={onUnmount}
          testID={`inbox-mount-unmount-${id}`}
        />
        <IconButton
          icon="chevron-forward"
          label={t('common.labelled', { label: t('inbox.detailOpenConversation'), value: title })}
          color={colors.groupped.chevron}
          onPress={onOpen}
          testID={`inbox-mount-chevron-${id}`}
        />
      </View>
      {/* These are not within the head, since screen readers can't reach a button inside another. */}
      <View style={styles.underTitle}>
        {folds && (
          <PlainPressable
            aria-expanded={isUnfolded}
            onPress={toggle}
            style={styles.summary}
            testID={`inbox-mount-summary-${id}`}
          >
            <View testID={`inbox-mount-health-${id}-${health}`}>
              <StatusDot color={healthColor(health, colors)} />
            </View>
            <Text numberOfLines={1} style={styles.summaryText}>
              {platforms
                ? t('inbox.mountedSummary', { count, platforms })
                : t('inbox.mountedSummaryCount', { count })}
            </Text>
            <Text style={styles.toggle}>
              {t(isUnfolded ? 'inbox.mountedCollapse' : 'inbox.mountedExpand')}
            </Text>
            <Icon name={isUnfolded ? 'chevron-up' : 'chevron-down'} size={14} color={colors.text} />
          </PlainPressable>
        )}
        {(!folds || isUnfolded) && (
          <View style={styles.chips} testID={`inbox-mount-chips-${id}`}>
            {sources.map((row) => (
              <PlainPressable
                key={row.source}
                feedback="fill"
                aria-busy={isChanging(row.source)}
                disabled={isChanging(row.source)}
                onPress={() => onSourcePress(row)}
                style={styles.chip}
                testID={`inbox-mount-chip-${row.source}`}
              >
                <StatusDot color={healthColor(sourceHealth(statusOf(row.source)), colors)} />
                <Text numberOfLines={1} style={styles.chipText}>
                  {mountedSourceLabel(row)}
                </Text>
              </PlainPressable>
            ))}
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * Has no default on purpose of the type check: with strict null checks, a new member of
 * SourceHealth makes TypeScript report the missing return here. The idle colour is the same grey
 * as the secondary text, so such a dot doesn't stand out.
 */
function healthColor(health: SourceHealth, colors: ThemeColors): string {
  switch (health) {
    case 'ok':
      return colors.success;
    case 'error':
      return colors.warningCritical;
    case 'warning':
      return colors.box.warning.border;
    case 'idle':
      return colors.textSecondary;
  }
}

/**
 * The padding of underTitle repeats the width of the tile plus the gap of the head, so the summary
 * and the chips start right below the title; a change to either has to be made there too. In the
 * head, minWidth 0 lets a long title be cut off instead of pushing the buttons out of the line.
 * The maxWidth of a chip does the same for a long label.
 */
const styles = StyleSheet.create((theme) => ({
  row: {
    gap: ui.space[1],
    paddingVertical: ui.space[3],
    paddingLeft: ui.space[4],
    paddingRight: ui.space[2],
  },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.colors.divider },
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  head: {
    flex: 1,
    minWidth: 0,
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    borderRadius: ui.radius.control,
  },
  tile: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  underTitle: { gap: ui.space[1], paddingLeft: ui.control.default + ui.space[3] },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    maxWidth: '100%',
    minHeight: ui.control.compact,
    gap: ui.space[2],
    borderRadius: ui.radius.control,
  },
  summaryText: { ...ui.type.label, flexShrink: 1, color: theme.colors.textSecondary },
  toggle: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[2], rowGap: ui.space[3] },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    minHeight: ui.control.compact,
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  chipText: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
  busy: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
