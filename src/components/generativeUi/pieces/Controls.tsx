/** The input controls of agent-made interface. Each control shows the given value, and reports changes. */
import { type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ControlLabel } from '@/components/ui/controlLabel';
import { TextField } from '@/components/ui/FormField';
import { hitArea, touchSlop } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { isSecondTap, PRESSED_ONCE } from '@/components/ui/layer/doubleClicks';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Slider } from '@/components/ui/Slider';
import { Switch } from '@/components/ui/Switch';
import type { SliderRange } from '@/components/ui/sliderSteps';
import { Text } from '@/components/ui/Text';
import { useChoiceKeys } from '@/components/ui/useChoiceKeys';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { asText, typedNumber, withoutNoise } from '../inline/uiValues';
import { pieceStyles } from './pieceStyles';
import { noteWords } from './unsentWords';
import { useDrawnEntries } from './useDrawnEntries';
import { useFieldHandover } from './useFieldHandover';

type NumberControlProps = SliderRange & {
  label: string;
  value: number;
  /** The text of the value. */
  display: string;
  onChange: (value: number) => void;
};

export function SliderField({ label, display, ...slider }: NumberControlProps) {
  return (
    <View style={styles.slider}>
      <View style={pieceStyles.line}>
        <Text style={pieceStyles.body}>{label}</Text>
        <Text style={[pieceStyles.strong, pieceStyles.figures]}>{display}</Text>
      </View>
      <Slider {...slider} label={label || undefined} valueText={display} />
    </View>
  );
}

/** `min` and `max` may be infinite. */
export function StepperField({ label, value, min, max, step, display, onChange }: NumberControlProps) {
  const move = (by: number) => onChange(Math.max(min, Math.min(max, withoutNoise(value + by))));
  return (
    <View role="group" aria-label={label || undefined} style={pieceStyles.line}>
      <Text style={pieceStyles.body}>{label}</Text>
      <View style={styles.stepper}>
        <StepButton icon="remove" label="decrease" disabled={value <= min} onPress={() => move(-step)} />
        <Text aria-live="polite" style={[pieceStyles.strong, pieceStyles.figures, styles.stepperValue]}>
          {display}
        </Text>
        <StepButton icon="add" label="increase" disabled={value >= max} onPress={() => move(step)} />
      </View>
    </View>
  );
}

type StepButtonProps = { icon: IconName; label: string; disabled: boolean; onPress: () => void };

function StepButton({ icon, label, disabled, onPress }: StepButtonProps) {
  const { text } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      feedback="fill"
      hitSlop={STEP_SLOP}
      style={[styles.stepButton, disabled && styles.stepButtonDisabled]}
    >
      <Icon name={icon} size={18} color={text} />
    </PlainPressable>
  );
}

export function ToggleField({
  label,
  value,
  onChange,
}: {
  label: string;
  value: boolean;
  onChange: (value: boolean) => void;
}) {
  return (
    <View style={pieceStyles.line}>
      <Text style={pieceStyles.body}>{label}</Text>
      <ControlLabel value={label}>
        <Switch value={value} onValueChange={onChange} />
      </ControlLabel>
    </View>
  );
}

type Choice = { label: string; selected: boolean };

type ChoicesProps = {
  label: string;
  choices: readonly Choice[];
  /** Whether several choices can be selected. */
  multiple?: boolean;
  /** `isMoving` while arrow keys move the choice. */
  onPress: (index: number, isMoving: boolean) => void;
};

/** Choices as a row of chips. */
export function ChoiceField({ label, choices: given, multiple = false, onPress }: ChoicesProps) {
  const choices = useDrawnEntries(given);
  const selected = choices.findIndex((choice) => choice.selected);
  const keysOf = useChoiceKeys(choices.length, selected, onPress);
  return (
    <Labelled label={label}>
      <View role={multiple ? 'group' : 'radiogroup'} aria-label={label || undefined} style={styles.chips}>
        {choices.map((choice, index) => (
          <Chip
            key={index}
            {...choice}
            {...(multiple ? toggledBySpace(() => onPress(index, false)) : keysOf(index))}
            role={multiple ? 'checkbox' : 'radio'}
            onPress={() => onPress(index, false)}
          />
        ))}
      </View>
    </Labelled>
  );
}

export type ChipKeys = Partial<ReturnType<ReturnType<typeof useChoiceKeys>>>;

/** In browsers, the space bar only presses elements with the role of a button. */
function toggledBySpace(toggle: () => void): ChipKeys {
  return {
    onKeyDown: (event) => {
      if (event.nativeEvent.key !== ' ') return;
      event.preventDefault();
      toggle();
    },
  };
}

type ChipProps = Choice & ChipKeys & { role: 'radio' | 'checkbox' | 'tab'; onPress: () => void };

export function Chip({ label, selected, role, onPress, ...keys }: ChipProps) {
  const once = role === 'radio' ? PRESSED_ONCE : {};
  return (
    <Pressable
      {...keys}
      {...once}
      role={role}
      {...(role === 'tab' ? { 'aria-selected': selected } : { 'aria-checked': selected })}
      hitSlop={role === 'tab' ? touchSlop(ui.control.compact) : undefined}
      onPress={(event) => isSecondTap(event, once) || onPress()}
      style={({ pressed }) => [
        styles.chip,
        role !== 'tab' && styles.choiceChip,
        selected && styles.selectedChip,
        pressed && styles.pressed,
      ]}
    >
      <Text
        style={[styles.chipLabel, role !== 'tab' && styles.choiceLabel, selected && styles.selectedLabel]}
      >
        {label}
      </Text>
    </Pressable>
  );
}

export function ChecklistField({ label, choices, strike, onPress }: ChoicesProps & { strike: boolean }) {
  const { accent, textSecondary } = useUnistyles().theme.colors;
  return (
    <Labelled label={label}>
      <View role="group" aria-label={label || undefined}>
        {useDrawnEntries(choices).map(({ label: item, selected }, index) => (
          <PlainPressable
            key={index}
            role="checkbox"
            aria-checked={selected}
            onPress={() => onPress(index, false)}
            feedback="fill"
            style={styles.checkRow}
          >
            <Icon
              name={selected ? 'checkbox' : 'square-outline'}
              size={20}
              color={selected ? accent.base : textSecondary}
            />
            <Text style={[pieceStyles.body, selected && strike && styles.struck]}>{item}</Text>
          </PlainPressable>
        ))}
      </View>
    </Labelled>
  );
}

type EntryProps = {
  /** Identifies the field, whichever view renders it. */
  place: string;
  label: string;
  value: unknown;
  placeholder: string;
  multiline?: boolean;
  secure?: boolean;
  /** Makes the field report numbers, and this value while it contains none. */
  numberOr?: '' | 0;
  onChange: (value: string | number) => void;
  onLeave?: () => void;
};

export function EntryField({
  place,
  label,
  value,
  placeholder,
  multiline,
  secure,
  numberOr,
  onChange,
  onLeave,
}: EntryProps) {
  const isNumeric = numberOr !== undefined;
  // Keeps the text as it was typed: a number such as "1." would otherwise be shown without its point.
  const [typed, setTyped] = useState<string | null>(null);
  const read = (text: string) => (isNumeric ? (typedNumber(text) ?? numberOr) : text);
  const change = (written: string) => {
    // After the 0 of an emptied field, one types on.
    const text = isNumeric && shown === '0' ? written.replace(/^0(?=\d)/, '') : written;
    setTyped(text);
    // A number is more often typed into a calculator than sent, and is quickly typed again.
    if (!isNumeric) noteWords(place, text);
    onChange(read(text));
  };
  // An emptied field may stand for 0, and then shows it.
  const shown = typed && read(typed) === value ? typed : asText(value);
  const handover = useFieldHandover(place, shown, change);
  return (
    <Labelled label={label}>
      <TextField
        {...handover}
        accessibilityLabel={label || placeholder || undefined}
        value={shown}
        onChangeText={change}
        onBlur={() => {
          setTyped(null);
          onLeave?.();
        }}
        placeholder={placeholder}
        multiline={multiline}
        secureTextEntry={secure}
        keyboardType={isNumeric ? 'decimal-pad' : 'default'}
        containerStyle={styles.entry}
      />
    </Labelled>
  );
}

function Labelled({ label, children }: { label: string; children: ReactNode }) {
  return (
    <View style={styles.labelled}>
      {!!label && <Text style={pieceStyles.caption}>{label}</Text>}
      {children}
    </View>
  );
}

const STEP_SLOP = 6;

const styles = StyleSheet.create((theme) => ({
  // A slider is taller than it looks, so that a finger can hit it.
  slider: { marginBottom: -ui.space[1] },
  stepper: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 0,
    maxWidth: '70%',
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.surface,
  },
  stepperValue: { minWidth: 36, textAlign: 'center' },
  stepButton: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    ...hitArea(STEP_SLOP),
  },
  stepButtonDisabled: { opacity: 0.35 },
  labelled: { gap: ui.space[2], minWidth: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  chip: {
    justifyContent: 'center',
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
  },
  choiceChip: {
    maxWidth: '100%',
    paddingVertical: ui.space[1],
    // Round ends around one line, and corners that leave room for the words of several.
    borderRadius: ui.control.compact / 2,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.surface,
  },
  selectedChip: { borderColor: 'transparent', backgroundColor: theme.colors.accent.base },
  pressed: { opacity: 0.7 },
  chipLabel: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  choiceLabel: { color: theme.colors.text },
  selectedLabel: { color: theme.colors.accent.on },
  checkRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.compact,
    paddingVertical: ui.space[1],
    borderRadius: ui.space[1],
  },
  struck: { textDecorationLine: 'line-through', color: theme.colors.textSecondary },
  entry: { borderColor: theme.colors.overlay.glassBorder, backgroundColor: theme.colors.surface },
}));
