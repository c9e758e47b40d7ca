/** The nodes whose values users set. Each writes its value under its key. */
import {
  ChecklistField,
  ChoiceField,
  EntryField,
  SliderField,
  StepperField,
  ToggleField,
} from '../pieces/Controls';
import { placeOf, type UiFields, type UiNodeProps, useBoundValue, useUiFields } from './uiContext';
import type { UiNode } from './uiSpec';
import { asNum, asOptions, asText } from './uiValues';

export function UiSlider(props: UiNodeProps) {
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  const range = { min: field.number('min', 0), max: field.number('max', 100), step: field.number('step', 1) };
  const value = asNum(bound ?? undefined, range.min);
  return (
    <SliderField
      {...range}
      label={field.text('label')}
      value={value}
      display={shownValue(props.node, field, value)}
      onChange={write}
    />
  );
}

export function UiStepper(props: UiNodeProps) {
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  const value = asNum(bound);
  return (
    <StepperField
      label={field.text('label')}
      value={value}
      min={field.number('min', Number.NEGATIVE_INFINITY)}
      max={field.number('max', Number.POSITIVE_INFINITY)}
      step={field.number('step', 1)}
      display={shownValue(props.node, field, value)}
      onChange={write}
    />
  );
}

function shownValue({ display }: UiNode, field: UiFields, value: number): string {
  return display === undefined ? asText(value) : field.text('display');
}

export function UiSelect(props: UiNodeProps) {
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  const options = asOptions(field.value('options'));
  const multiple = props.node.multiple === true;
  const chosen = listOf(bound);
  return (
    <ChoiceField
      label={field.text('label')}
      multiple={multiple}
      choices={options.map(({ label, value }) => ({
        label,
        selected: multiple ? chosen.includes(value) : value === bound,
      }))}
      onPress={(index) => write(multiple ? toggled(chosen, options[index]?.value) : options[index]?.value)}
    />
  );
}

export function UiChecklist(props: UiNodeProps) {
  const { items, strike } = props.node;
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  const options = asOptions(field.value(items === undefined ? 'options' : 'items'));
  const ticked = listOf(bound);
  return (
    <ChecklistField
      label={field.text('label')}
      strike={strike !== false}
      choices={options.map(({ label, value }) => ({ label, selected: ticked.includes(value) }))}
      onPress={(index) => write(toggled(ticked, options[index]?.value))}
    />
  );
}

export function UiToggle(props: UiNodeProps) {
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  return <ToggleField label={field.text('label')} value={bound === true} onChange={write} />;
}

export function UiInput(props: UiNodeProps) {
  const { numeric, multiline } = props.node;
  const field = useUiFields(props);
  const [bound, write] = useBoundValue(props, field);
  return (
    <EntryField
      place={placeOf(props)}
      label={field.text('label')}
      placeholder={field.text('placeholder')}
      value={bound}
      numberOr={numeric ? '' : undefined}
      multiline={multiline === true}
      onChange={write}
    />
  );
}

function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

function toggled(list: readonly unknown[], value: unknown): readonly unknown[] {
  return list.includes(value) ? list.filter((other) => other !== value) : [...list, value];
}
