/** Inputs for small numbers and times, and a row of choices. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { TextField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { pad2 } from '@/utils/clockTime';
import { leadingNumber } from './pickerValues';

const DIGITS = 2;

export type NumberFieldProps = {
  value: number;
  min: number;
  max: number;
  /** Formats the number, by default in plain decimal. */
  format?: (value: number) => string;
  onChange: (value: number) => void;
  /** Required if the field around it doesn't have a label. */
  label?: string;
  testID?: string;
};

/** An input for a number of up to two digits. The value is always within the limits. */
export function NumberField({ value, min, max, format = String, onChange, label, testID }: NumberFieldProps) {
  // The first digit stays as typed, since formatting it would leave no room for the second.
  const [typed, setTyped] = useState<string | null>(null);
  const change = (text: string) => {
    setTyped(text.length < DIGITS ? text : null);
    onChange(Math.min(max, Math.max(min, leadingNumber(text) || 0)));
  };
  return (
    <TextField
      value={typed ?? format(value)}
      onChangeText={change}
      onBlur={() => setTyped(null)}
      inputMode="numeric"
      maxLength={DIGITS}
      selectTextOnFocus
      {...(label && { accessibilityLabel: label })}
      containerStyle={styles.number}
      style={styles.digits}
      testID={testID}
    />
  );
}

export function TimeSelector({
  hour,
  minute,
  onChange,
}: {
  hour: number;
  minute: number;
  onChange: (hour: number, minute: number) => void;
}) {
  return (
    <View style={styles.row}>
      <NumberField
        value={hour}
        min={0}
        max={23}
        format={pad2}
        onChange={(next) => onChange(next, minute)}
        label={t('settingsScheduledTasks.unitHr')}
        testID="schedule-hour"
      />
      <Text>:</Text>
      <NumberField
        value={minute}
        min={0}
        max={59}
        format={pad2}
        onChange={(next) => onChange(hour, next)}
        label={t('settingsScheduledTasks.unitMin')}
        testID="schedule-minute"
      />
    </View>
  );
}

export type PillOption<Key extends string> = { key: Key; label: string };

export function PillSelector<Key extends string>({
  options,
  selected,
  onSelect,
  round = false,
  testIdPrefix = 'schedule',
}: {
  options: readonly PillOption<Key>[];
  selected: Key;
  onSelect: (key: Key) => void;
  /** For short labels, which then all have the same width. */
  round?: boolean;
  testIdPrefix?: string;
}) {
  return (
    <View style={styles.pills}>
      {options.map(({ key, label }) => (
        <ChoicePill
          key={key}
          label={label}
          selected={key === selected}
          onPress={() => onSelect(key)}
          style={round && styles.round}
          testID={`${testIdPrefix}-${key}`}
        />
      ))}
    </View>
  );
}

/** Short names, beginning with Sunday. */
export const weekdayNames = (): string[] => [
  t('settingsScheduledTasks.dowSun'),
  t('settingsScheduledTasks.dowMon'),
  t('settingsScheduledTasks.dowTue'),
  t('settingsScheduledTasks.dowWed'),
  t('settingsScheduledTasks.dowThu'),
  t('settingsScheduledTasks.dowFri'),
  t('settingsScheduledTasks.dowSat'),
];

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  number: { width: 56 },
  digits: { textAlign: 'center' },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  round: { width: ui.control.default, height: ui.control.default, paddingHorizontal: 0 },
});
