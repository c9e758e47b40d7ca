/** The components of the basic catalogue that users press and fill in. */
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PRESSED_ONCE } from '@/components/ui/layer/doubleClicks';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useAnnouncedChange } from '@/hooks/useAnnouncedChange';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { systemClock } from '@/utils/clock';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { revealHidden } from '@/utils/revealHidden';
import { asOptions, itemText } from '../inline/uiValues';
import { ChoiceField, EntryField, SliderField, ToggleField } from '../pieces/Controls';
import { pieceStyles } from '../pieces/pieceStyles';
import { toneColor } from '../toneColors';
import { isDataBinding } from './a2uiMessages';
import {
  type A2uiRenderContext,
  type A2uiViewProps,
  dispatchAction,
  leaveField,
  placeOf,
  readNumber,
  readText,
  useA2uiComponent,
  useFieldValue,
  useShownNumber,
  writeBoundValue,
  writeTyped,
} from './a2uiRenderContext';

/** This text is the same in every language. */
const ACTION = '操作';

const SLIDER_MIN_STEP = 0.001;

/** Longer than the pause between two values that a user only passes. */
const RESTS_AFTER_MS = 800;

function A2uiButton(props: A2uiViewProps) {
  const { comp, values, problems, rctx } = props;
  const { accent, text } = useUnistyles().theme.colors;
  const isPrimary = values.variant === 'primary';
  // A button that also opens a dialog still does that.
  const isUnheard = sendsEvent(comp.action) && !rctx.actions.onSend && !rctx.onTrigger;
  const isDisabled = problems.length > 0 || values.disabled === true || isUnheard;
  const color = isPrimary ? accent.on : text;
  const press = () => {
    endWait(props);
    rctx.onTrigger?.();
    dispatchAction(props);
    if (sendsEvent(comp.action) && !rctx.onTrigger) rctx.onSent?.();
  };
  return (
    <View style={styles.buttonPlace}>
      <PlainPressable
        {...(!changesData(comp.action) && PRESSED_ONCE)}
        onPress={press}
        disabled={isDisabled}
        style={[
          pieceStyles.button,
          isPrimary && pieceStyles.primaryButton,
          values.variant === 'borderless' && styles.borderless,
          isDisabled && styles.disabled,
        ]}
      >
        <ActionIcon action={comp.action} color={color} />
        {typeof comp.child === 'string' ? (
          <A2uiButtonChild componentId={comp.child} rctx={rctx} primary={isPrimary} />
        ) : (
          <Text style={[pieceStyles.buttonLabel, { color }]}>
            {revealHidden(readText(props, 'label')) || ACTION}
          </Text>
        )}
      </PlainPressable>
      <Problem problems={problems} />
    </View>
  );
}

const sendsEvent = (action: unknown) => isJsonObject(asJsonObject(action).event);
const changesData = (action: unknown) =>
  asJsonObject(asJsonObject(action).functionCall)['@call'] === 'updateDataModel';

/** Shows whether a press sends a message to the agent or works in the app alone. */
function ActionIcon({ action, color }: { action: unknown; color: string }) {
  if (sendsEvent(action)) return <Icon name="arrow-up-circle-outline" size={16} color={color} />;
  return (
    isJsonObject(asJsonObject(action).functionCall) && <Icon name="flash-outline" size={16} color={color} />
  );
}

/** The event of a control that was just moved. It waits until the control rests, or until another one is used. */
let waiting: { place: string; cancel: () => void; send: () => void } | null = null;

function endWait(props: A2uiViewProps): void {
  const event = waiting;
  waiting = null;
  event?.cancel();
  if (event?.place !== placeOf(props)) event?.send();
}

/** Each event is a message to the agent, so a control that is still moving sends only the value at which it rests. */
function change(props: A2uiViewProps, value: unknown, isMoving: boolean): void {
  endWait(props);
  writeBoundValue(props, value);
  const send = () => {
    waiting = null;
    dispatchAction(props);
  };
  if (!isMoving || !sendsEvent(props.comp.action)) send();
  else waiting = { place: placeOf(props), cancel: systemClock.after(RESTS_AFTER_MS, send), send };
}

type A2uiButtonChildProps = { componentId: string; rctx: A2uiRenderContext; primary: boolean };

export function A2uiButtonChild({ componentId, rctx, primary }: A2uiButtonChildProps) {
  const { accent, text } = useUnistyles().theme.colors;
  const { Node } = rctx;
  const reading = useA2uiComponent(componentId, rctx);
  const color = primary ? accent.on : text;
  if (reading?.comp.component !== 'Text') {
    return (
      <Node componentId={componentId} rctx={{ ...rctx, axis: 'row', ink: color, onTrigger: undefined }} />
    );
  }
  return <Text style={[pieceStyles.buttonLabel, { color }]}>{revealHidden(readText(reading, 'text'))}</Text>;
}

function Problem({ problems: [problem] }: { problems: readonly string[] }) {
  const { colors } = useUnistyles().theme;
  // As an alert, it would be read out whenever the user scrolls back to it.
  useAnnouncedChange(problem);
  if (!problem) return null;
  const color = inkOf(toneColor('danger', ''), colors);
  return (
    <Text selectable style={[ui.type.caption, { color }]}>
      {problem}
    </Text>
  );
}

function A2uiTextField(props: A2uiViewProps) {
  const { variant } = props.values;
  return (
    <View style={styles.field}>
      <EntryField
        place={placeOf(props)}
        label={readText(props, 'label')}
        placeholder={readText(props, 'placeholder')}
        value={useFieldValue(props)}
        multiline={variant === 'longText'}
        secure={variant === 'obscured'}
        numberOr={variant === 'number' ? 0 : undefined}
        onChange={(typed) => writeTyped(props, typed)}
        onLeave={leaveField}
      />
      <Problem problems={props.problems} />
    </View>
  );
}

function A2uiDateTimeInput(props: A2uiViewProps) {
  return (
    <EntryField
      place={placeOf(props)}
      label={readText(props, 'label')}
      placeholder={props.values.enableTime === true ? 'YYYY-MM-DD HH:mm' : 'YYYY-MM-DD'}
      value={useFieldValue(props)}
      onChange={(typed) => writeTyped(props, typed)}
      onLeave={leaveField}
    />
  );
}

function A2uiCheckBox(props: A2uiViewProps) {
  return (
    <ToggleField
      label={readText(props, 'label')}
      value={props.values.value !== 'false' && Boolean(props.values.value)}
      onChange={(checked) => writeBoundValue(props, checked)}
    />
  );
}

function A2uiChoicePicker(props: A2uiViewProps) {
  const { value, variant } = props.values;
  const options = asOptions(props.values.options);
  const multiple = variant === 'multipleSelection';
  const selected = Array.isArray(value) ? value : null;
  const isSelected = (option: unknown) => (selected ? selected.includes(option) : option === value);
  const chosenWith = (option: unknown) => {
    if (!multiple) return selected ? [option] : option;
    return isSelected(option)
      ? (selected ?? []).filter((other) => other !== option)
      : [...(selected ?? []), option];
  };
  return (
    <ChoiceField
      label={readText(props, 'label')}
      multiple={multiple}
      choices={options.map((option) => ({ label: option.label, selected: isSelected(option.value) }))}
      onPress={(index, isMoving) => {
        if (isDataBinding(props.comp.value)) change(props, chosenWith(options[index]?.value), isMoving);
      }}
    />
  );
}

function A2uiSlider(props: A2uiViewProps) {
  const min = readNumber(props, 'min', 0);
  const max = readNumber(props, 'max', 100);
  const value = useShownNumber(props, min, min, max);
  return (
    <SliderField
      label={readText(props, 'label')}
      value={value}
      min={min}
      max={max}
      step={Math.max(SLIDER_MIN_STEP, readNumber(props, 'step', 1))}
      display={shownNumber(props, value)}
      onChange={(moved) => change(props, moved, true)}
    />
  );
}

/** The text beside the control: its `display` if it has one, or else the value. */
export function shownNumber(props: A2uiViewProps, value: number): string {
  return Object.hasOwn(props.comp, 'display') ? readText(props, 'display') : itemText(value);
}

export const basicInputComponents: readonly (readonly [string, ComponentType<A2uiViewProps>])[] = [
  ['Button', A2uiButton],
  ['TextField', A2uiTextField],
  ['CheckBox', A2uiCheckBox],
  ['ChoicePicker', A2uiChoicePicker],
  ['Slider', A2uiSlider],
  ['DateTimeInput', A2uiDateTimeInput],
];

const styles = StyleSheet.create({
  buttonPlace: { alignItems: 'flex-start', gap: ui.space[2], minWidth: 0 },
  borderless: { borderColor: 'transparent', backgroundColor: 'transparent' },
  disabled: { opacity: 0.42 },
  field: { gap: ui.space[1], minWidth: 0 },
});
