/** The displays of agent-made interface: metrics, badges, notices, key-value pairs and progress. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { MetricDelta } from '../inline/uiMetricDelta';
import { tintOf, toneColor, toneIcon } from '../toneColors';
import { pieceStyles } from './pieceStyles';
import { useDrawnEntries } from './useDrawnEntries';

type MetricProps = { label: string; value: string; delta: MetricDelta | null; caption?: string };

/** The caption only shows when there is no delta. */
export function Metric({ label, value, delta, caption }: MetricProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[pieceStyles.inset, styles.metric]}>
      {!!label && <Text style={pieceStyles.caption}>{label}</Text>}
      <Text selectable style={[styles.metricValue, pieceStyles.figures]}>
        {value}
      </Text>
      {delta ? (
        <Text style={[pieceStyles.caption, { color: inkOf(toneColor(delta.tone, ''), colors) }]}>
          {delta.text}
        </Text>
      ) : (
        !!caption && <Text style={pieceStyles.caption}>{caption}</Text>
      )}
    </View>
  );
}

export function Badge({ label, color }: { label: string; color: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.badge, { backgroundColor: tintOf(color, 0x22), borderColor: tintOf(color, 0x55) }]}>
      <Text style={[styles.badgeLabel, { color: inkOf(color, colors) }]}>{label}</Text>
    </View>
  );
}

export function Callout({ tone, title, text }: { tone: unknown; title: string; text: string }) {
  const color = toneColor(tone, toneColor('info', ''));
  return (
    <View
      style={[styles.callout, { backgroundColor: tintOf(color, 0x14), borderColor: tintOf(color, 0x40) }]}
    >
      <Icon name={toneIcon(tone)} size={18} color={color} style={styles.calloutIcon(!!title)} />
      <View style={styles.calloutWords}>
        {!!title && <Text style={pieceStyles.title}>{title}</Text>}
        {!!text && (
          <Text selectable style={pieceStyles.body}>
            {text}
          </Text>
        )}
      </View>
    </View>
  );
}

export function KeyValueList({ items }: { items: readonly { label: string; value: string }[] }) {
  return (
    <View style={styles.pairs}>
      {useDrawnEntries(items).map(({ label, value }, index) => (
        <View key={index} style={[pieceStyles.line, styles.pair]}>
          <Text style={[pieceStyles.quiet, styles.pairLabel]}>{label}</Text>
          <Text selectable style={[pieceStyles.strong, styles.pairValue]}>
            {value}
          </Text>
        </View>
      ))}
    </View>
  );
}

type ProgressBarProps = {
  label: string;
  /** Replaces the percentage. */
  caption?: string;
  /** The progress, from 0 to 1. */
  share: number;
  color: string;
};

export function ProgressBar({ label, caption, share, color }: ProgressBarProps) {
  const percent = Math.round(share * 100);
  return (
    <View
      role="progressbar"
      aria-label={label || undefined}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-valuetext={caption || undefined}
      style={styles.progress}
    >
      {!!label && (
        <View style={pieceStyles.line}>
          <Text style={[pieceStyles.caption, styles.progressLabel]}>{label}</Text>
          <Text style={[pieceStyles.caption, pieceStyles.figures]}>{caption || `${percent}%`}</Text>
        </View>
      )}
      <View style={styles.track}>
        <View style={[styles.fill, { width: `${share * 100}%`, backgroundColor: color }]} />
      </View>
    </View>
  );
}

const TRACK_HEIGHT = 8;

const styles = StyleSheet.create((theme) => ({
  metric: { minWidth: 110, gap: ui.space[1] },
  metricValue: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
  badge: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
  },
  badgeLabel: { ...ui.type.caption, ...semiBoldText() },
  callout: {
    flexDirection: 'row',
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
  },
  // Centres the icon on the first line.
  calloutIcon: (hasTitle: boolean) => ({ marginTop: hasTitle ? 3 : 1 }),
  calloutWords: { flex: 1, minWidth: 0 },
  pairs: { gap: ui.space[2] },
  pair: { alignItems: 'flex-start' },
  pairLabel: { minWidth: 0 },
  // Breaks an address or a path without spaces, while a long label leaves short values whole.
  pairValue: { flex: 1, minWidth: '40%', textAlign: 'right' },
  progress: { gap: ui.space[2] },
  progressLabel: { minWidth: 0, color: theme.colors.text },
  track: {
    height: TRACK_HEIGHT,
    borderRadius: ui.radius.pill,
    overflow: 'hidden',
    backgroundColor: theme.colors.surfaceRipple,
  },
  fill: { height: '100%', borderRadius: ui.radius.pill },
}));
