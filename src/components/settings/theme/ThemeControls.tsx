/** Rows and choices for the theme page. */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { ControlLabel } from '@/components/ui/controlLabel';
import { touchGap } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const COLUMN_MIN_WIDTH = 200;

export type SegmentedOption<Key extends string> = {
  key: Key;
  label: string;
  icon?: IconName;
  disabled?: boolean;
};

export function Segmented<Key extends string>({
  options,
  selected,
  onChange,
  testIDPrefix,
}: {
  options: readonly SegmentedOption<Key>[];
  /** If no option has this key, none is marked. */
  selected: string;
  /** Also called when the selected choice is pressed. */
  onChange: (key: Key) => void;
  testIDPrefix: string;
}) {
  const { accent, text } = useUnistyles().theme.colors;
  return (
    <View style={styles.choices}>
      {options.map(({ key, label, icon, disabled }) => {
        const isSelected = key === selected;
        return (
          <ChoicePill
            key={key}
            label={label}
            selected={isSelected}
            disabled={disabled}
            onPress={() => onChange(key)}
            leading={icon && <Icon name={icon} size={16} color={isSelected ? accent.on : text} />}
            testID={`${testIDPrefix}-${key}`}
          />
        );
      })}
    </View>
  );
}

export function Row({
  title,
  subtitle,
  children,
}: {
  title: string;
  subtitle?: string;
  children: ReactNode;
}) {
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <Text style={styles.title}>{title}</Text>
        {!!subtitle && <Hint>{subtitle}</Hint>}
      </View>
      <ControlLabel value={title}>{children}</ControlLabel>
    </View>
  );
}

/** Shows colour fields side by side if there is room. */
export function ColorColumns({ children }: { children: ReactNode }) {
  return (
    <View style={styles.columns}>
      {Children.map(children, (field) => (
        <View style={styles.column}>{field}</View>
      ))}
    </View>
  );
}

export function Hint({ children, lines }: { children: string; lines?: number }) {
  return (
    <Text numberOfLines={lines} style={styles.hint}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[6] },
  column: { flexGrow: 1, flexBasis: COLUMN_MIN_WIDTH, maxWidth: 2 * COLUMN_MIN_WIDTH },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[4] },
  words: { flex: 1, gap: 2 },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
