/** A colour of the theme, as a swatch, as text and with a picker. If it isn't set, the inherited colour is shown. */
import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ControlLabel } from '@/components/ui/controlLabel';
import { hitArea, TOUCH_ABOVE, touchGap } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { OWN_COLOR } from '@/components/ui/ownColor';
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

type ColorFieldProps = {
  label: string;
  value: string | undefined;
  inherited: string;
  onChange: (color: string) => void;
  /** Removes the colour. If it is missing, the field always has a colour. */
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
            aria-label={t('common.labelled', { label: t('i18nSettings.reset'), value: label })}
            testID={part('reset')}
          >
            <Text style={styles.resetLabel}>{t('i18nSettings.reset')}</Text>
          </PlainPressable>
        )}
      </View>
      <View style={styles.row}>
        <PlainPressable
          {...OWN_COLOR}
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
          <ToggleIcon open={open} />
        </PlainPressable>
      </View>
      {open && <ColorPicker value={shown} onChange={onChange} testID={part('picker')} />}
      <View style={styles.swatches}>
        {swatches.map((swatch) => (
          <Swatch
            key={swatch}
            color={swatch}
            chosen={swatch.toLowerCase() === value?.toLowerCase()}
            onChoose={onChange}
            testID={part(`swatch-${swatch.replace('#', '')}`)}
          />
        ))}
      </View>
    </View>
  );
});

/** A separate component, since only this icon has to render when the theme changes in each frame of a drag. */
function ToggleIcon({ open }: { open: boolean }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <Icon name={open ? 'chevron-up' : 'color-palette-outline'} size={20} color={textSecondary} />;
}

const Swatch = memo(function Swatch({
  color,
  chosen,
  onChoose,
  testID,
}: {
  color: string;
  chosen: boolean;
  onChoose: (color: string) => void;
  testID?: string;
}) {
  return (
    <PlainPressable
      {...OWN_COLOR}
      onPress={() => onChoose(color)}
      aria-label={t('settingsSweep.color', { color })}
      aria-selected={chosen}
      style={[styles.swatch, chosen && styles.chosenSwatch, { backgroundColor: color }]}
      testID={testID}
    />
  );
});

const styles = StyleSheet.create((theme) => ({
  field: { gap: ui.space[2] },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text, flexShrink: 1 },
  reset: { borderRadius: ui.space[1], ...TOUCH_ABOVE },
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
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(SWATCH_SIZE, ui.space[1]) },
  swatch: {
    width: SWATCH_SIZE,
    height: SWATCH_SIZE,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: SWATCH_SIZE / 2,
  },
  chosenSwatch: { borderWidth: 2, borderColor: theme.colors.text },
}));
