/** The values that the user has sent from an interface, shown in the message that contains them. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { dataWithoutHidden } from '@/utils/hiddenValues';
import { jsonStart } from '@/utils/json';
import { itemText } from './inline/uiValues';
import { parseSubmitEnvelope, type SubmitSource } from './sandbox/submitEnvelope';

const MAX_ROWS = 8;
const MAX_VALUE_CHARS = 120;

export const SubmitCard = memo(function SubmitCard({ content }: { content: string }) {
  const envelope = parseSubmitEnvelope(content);
  if (!envelope) {
    return (
      <View style={styles.card}>
        <Text style={styles.raw}>{content}</Text>
      </View>
    );
  }
  const rows = Object.entries(dataWithoutHidden(envelope));
  return (
    <View style={styles.card} testID="submit-card">
      <Text style={styles.title}>{`${t('inlineUi.submittedTitle')} · ${envelope.action}`}</Text>
      {rows.slice(0, MAX_ROWS).map(([name, value]) => (
        <View key={name} style={styles.row}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text numberOfLines={2} style={styles.value}>
            {formatSubmitValue(value)}
          </Text>
        </View>
      ))}
      {rows.length > MAX_ROWS && <Text style={styles.caption}>{`+${rows.length - MAX_ROWS}`}</Text>}
      <Text numberOfLines={1} style={styles.caption}>
        {originText(envelope.source)}
      </Text>
    </View>
  );
});

function originText(source: SubmitSource): string {
  if (source.kind !== 'file') return t('inlineUi.submittedFromWidget');
  // Anyone may have written the envelope, so the path may be any value.
  return t('inlineUi.submittedFromFile', { path: itemText(source.path) });
}

function formatSubmitValue(value: unknown): string {
  if (value == null) return '—';
  if (typeof value !== 'object') return String(value);
  const json = jsonStart(value, MAX_VALUE_CHARS);
  return json.length > MAX_VALUE_CHARS ? `${json.slice(0, MAX_VALUE_CHARS)}…` : json;
}

const styles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    marginVertical: ui.space[2],
    gap: ui.space[1],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  title: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
  row: { flexDirection: 'row', gap: ui.space[2] },
  name: {
    ...ui.type.caption,
    ...Typography.mono(),
    minWidth: 64,
    maxWidth: '40%',
    color: theme.colors.textSecondary,
  },
  value: { ...ui.type.caption, ...Typography.default(), flex: 1, minWidth: 0, color: theme.colors.text },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  raw: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.text },
}));
