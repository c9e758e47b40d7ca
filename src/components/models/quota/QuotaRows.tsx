/**
 * The limits of a model source, as shown in a picker: as rows when its section is open, or on one line in its
 * header.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { TOUCH_ABOVE } from '@/components/ui/hitArea';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { barSegments, type QuotaRow, windowReading, windowSubline } from '@/sync/models/quotaRows';
import type { QuotaView } from '@/sync/models/quotaView';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { QuotaText } from './QuotaText';

/** These colours are the same in every theme. */
const RED = '#FF453A';
const RED_LIGHT = 'rgba(255,69,58,0.35)';
const BAR = {
  dark: { track: 'rgba(255,255,255,0.1)', solid: 'rgba(235,235,245,0.6)', light: 'rgba(235,235,245,0.25)' },
  light: { track: 'rgba(0,0,0,0.08)', solid: 'rgba(60,60,67,0.55)', light: 'rgba(60,60,67,0.2)' },
};

export function QuotaRows({
  view: { rows, note, balance },
  onTopUp,
  now,
  testID,
}: {
  view: QuotaView;
  onTopUp?: () => void;
  now?: number;
  testID?: string;
}) {
  if (rows.length === 0 && !note && !balance) return null;
  return (
    <View style={styles.rows} testID={testID}>
      {rows.map((row, index) => (
        // A team's limits for single models may have the same key.
        <LimitRow key={`${row.key} ${index}`} row={row} now={now} />
      ))}
      {!!note && <Text style={styles.hint}>{note}</Text>}
      {balance && (
        <View style={styles.line}>
          <View style={styles.words}>
            <Text style={styles.name}>{t('modelV4.qBalance')}</Text>
            <View style={styles.below}>
              {!!balance.detail && <Text style={styles.hint}>{balance.detail}</Text>}
              {!!balance.detail && onTopUp && <Text style={[styles.hint, styles.whole]}>{' · '}</Text>}
              {onTopUp && <QuotaLink label={t('modelV4.qTopUp')} onPress={onTopUp} />}
            </View>
          </View>
          <QuotaText color={balance.red ? RED : null} style={styles.value}>
            {balance.amount}
          </QuotaText>
        </View>
      )}
    </View>
  );
}

export function QuotaSummaryText({ summary: { text, red } }: { summary: NonNullable<QuotaView['summary']> }) {
  return (
    <QuotaText color={red ? RED : null} numberOfLines={2} style={styles.summary}>
      {text}
    </QuotaText>
  );
}

function LimitRow({ row, now }: { row: QuotaRow; now?: number }) {
  const reading = windowReading(row);
  const next = windowSubline(row, now);
  const { solid, light, red } = barSegments(row);
  const colors = useUnistyles().theme.dark ? BAR.dark : BAR.light;
  return (
    <View style={styles.limit}>
      <View style={styles.line}>
        <View style={styles.words}>
          <Text style={styles.name}>{row.name}</Text>
          {next && <Text style={styles.hint}>{next}</Text>}
        </View>
        <QuotaText color={reading.red ? RED : null} style={styles.value}>
          {reading.text}
        </QuotaText>
      </View>
      <View style={[styles.bar, { backgroundColor: colors.track }]}>
        <View style={{ width: `${solid}%`, backgroundColor: red ? RED : colors.solid }} />
        <View style={{ width: `${light}%`, backgroundColor: red ? RED_LIGHT : colors.light }} />
      </View>
    </View>
  );
}

export function QuotaLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <PlainPressable hitSlop={8} onPress={onPress} style={styles.link}>
      <Text style={styles.linkText}>{label}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  rows: { gap: ui.space[3], paddingHorizontal: ui.space[3], paddingVertical: ui.space[2] },
  limit: { gap: ui.space[1] },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0 },
  below: { flexDirection: 'row', flexWrap: 'wrap' },
  name: { ...ui.type.bodySmall, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  value: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  whole: { flexShrink: 0 },
  link: { flexShrink: 0, ...TOUCH_ABOVE },
  linkText: { ...ui.type.caption, color: theme.colors.ink.textLink },
  bar: { height: 4, flexDirection: 'row', overflow: 'hidden', borderRadius: ui.radius.pill },
  summary: { textAlign: 'right' },
}));
