/** One colour of a theme, as a swatch, as text and in a picker. Unset, it shows the colour that it inherits. */
import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ControlLabel } from '@/components/ui/controlLabel';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ColorPicker } from './ColorPicker';
import { HexInput } from './HexInput';

const RESET_SLOP = 8;
const TOGGLE_SLOP = 6;
const SWATCH_SIZE = 28;

export type ColorFieldProps = {
  label: string;
  value: string | undefined;
  inherited: string;
  onChange: (color: string) => void;
  /** Unsets the colour. Without it the field always has one. */
  onReset?: () => void;
  swatches: readonly string[];
  testID?: string;
};

export const ColorField = memo(function ColorField({
  label,
  value,
  inherited,
  onChange,
  onReset,
  swatches,
  testID,
}: ColorFieldProps) {
  const { colors } = useUnistyles().theme;
  const [open, setOpen] = useState(false);
  const shown = value ?? inherited;
  const part = (name: string) => testID && `${testID}-${name}`;
  const toggle = () => setOpen(!open);
  return (
    <View style={styles.field} testID={testID}>
      <View style={styles.header}>
        <Text style={styles.label}>{label}</Text>
        {value !== undefined && onReset && (
          <PlainPressable
            onPress={onReset}
            hitSlop={RESET_SLOP}
            style={styles.reset}
            aria-label={`${t('i18nSettings.reset')}: ${label}`}
            testID={part('reset')}
          >
            <Text style={styles.resetLabel}>{t('i18nSettings.reset')}</Text>
          </PlainPressable>
        )}
      </View>
      <View style={styles.row}>
        <PlainPressable
          onPress={toggle}
          aria-label={t('settingsSweep.color', { color: shown })}
          aria-expanded={open}
          style={[styles.chip, open && styles.openChip, { backgroundColor: shown }]}
          testID={part('open')}
        />
        <ControlLabel value={label}>
          <HexInput value={value ?? ''} placeholder={inherited} onChange={onChange} testID={part('hex')} />
        </ControlLabel>
        <PlainPressable
          onPress={toggle}
          feedback="fill"
          hitSlop={TOGGLE_SLOP}
          aria-label={label}
          aria-expanded={open}
          style={[styles.toggle, open && styles.openToggle]}
          testID={part('toggle')}
        >
          <Icon name={open ? 'chevron-up' : 'color-palette-outline'} size={20} color={colors.textSecondary} />
        </PlainPressable>
      </View>
      {open && <ColorPicker value={shown} onChange={onChange} testID={part('picker')} />}
      <View style={styles.swatches}>
        {swatches.map((swatch) => (
          <PlainPressable
            key={swatch}
            onPress={() => onChange(swatch)}
            aria-label={t('settingsSweep.color', { color: swatch })}
            aria-selected={isSameColor(swatch, value)}
            style={[
              styles.swatch,
              isSameColor(swatch, value) && styles.chosenSwatch,
              { backgroundColor: swatch },
            ]}
            testID={part(`swatch-${swatch.replace('#', '')}`)}
          />
        ))}
      </View>
    </View>
  );
});

function isSameColor(swatch: string, value: string | undefined): boolean {
  return swatch.toLowerCase() === value?.toLowerCase();
}

const styles = StyleSheet.create((theme) => ({
  field: { gap: ui.space[2] },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text, flexShrink: 1 },
  reset: { borderRadius: ui.space[1], ...hitArea(RESET_SLOP) },
  resetLabel: { ...ui.type.label, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  chip: {
    width: ui.control.default,
    height: ui.control.default,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.control,
  },
  openChip: { borderWidth: 2, borderColor: theme.colors.accent.base },
  toggle: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    ...hitArea(TOGGLE_SLOP),
  },
  openToggle: { backgroundColor: theme.colors.surfacePressed },
  // Ten of them fit into one line of most phones.
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[1] },
  swatch: {
    width: SWATCH_SIZE,
    height: SWATCH_SIZE,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: SWATCH_SIZE / 2,
  },
  chosenSwatch: { borderWidth: 2, borderColor: theme.colors.text },
}));
