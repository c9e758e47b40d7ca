/** Which texts in a surface's data users can read there, because a component shows them as they are. */
import { isJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import { asOptions, itemText } from '../inline/uiValues';
import { type A2uiComponent, isDataBinding, isFunctionCall } from './a2uiMessages';
import { resolveDataPointer } from './dataPointer';
import type { A2uiSurface } from './surfaceRule';
import { childIds, childTemplate, SURFACE_MAX_DEPTH, SURFACE_MAX_NODES } from './surfaceSize';

/** The properties that each component renders as text. */
const TEXTS: ReadonlyMap<string, readonly string[]> = new Map([
  ['Text', ['text']],
  ['Button', ['label']],
  ['TextField', ['value']],
  ['DateTimeInput', ['value']],
  ['ChoicePicker', ['value']],
  ['CheckBox', ['label']],
  ['Metric', ['label', 'value', 'caption']],
  ['DataTable', ['rows']],
  ['Callout', ['title', 'text']],
  ['Badge', ['label']],
]);

const LIST_ITEM = /\/\d+(?=\/|$)/g;

/** The same for every item of a list, since a template shows them all alike. Empty for the whole data. */
const patternOf = (pointer: string) => (pointer === '/' ? '' : pointer.replace(LIST_ITEM, '/*'));

/** The texts and names within a value of the data that no component shows. */
export function unshownTexts(surface: A2uiSurface, value: unknown, pointer: string): string[] {
  const shown = shownPatterns(surface.components);
  const pattern = patternOf(pointer);
  const steps = pattern.split('/');
  // A component may show a value that contains this one.
  const isShown = steps.some((_, index) => shown.has(steps.slice(0, index + 1).join('/')));
  return isShown ? [] : textsWithin(value, pattern, shown);
}

/** All texts and names, apart from those at the given patterns. */
export function textsWithin(value: unknown, pattern = '', shown?: ReadonlySet<string>): string[] {
  if (shown?.has(pattern)) return [];
  if (typeof value === 'string') return [value];
  if (Array.isArray(value)) return value.flatMap((item) => textsWithin(item, `${pattern}/*`, shown));
  if (!isJsonObject(value)) return [];
  return Object.entries(value).flatMap(([name, part]) => [
    name,
    ...textsWithin(part, `${pattern}/${name}`, shown),
  ]);
}

const shownPatterns = rememberEach((components: A2uiSurface['components']): ReadonlySet<string> => {
  const shown = new Set<string>();
  const visited = new Set<string>();
  const visit = (id: string, scopePath: string, depth: number) => {
    const place = JSON.stringify([id, scopePath]);
    const component = components.get(id);
    if (!component || visited.has(place)) return;
    if (depth > SURFACE_MAX_DEPTH || visited.size >= SURFACE_MAX_NODES) return;
    visited.add(place);
    for (const path of pathsShownBy(component)) shown.add(patternOf(resolveDataPointer(path, scopePath)));
    for (const child of childIds(component)) visit(child, scopePath, depth + 1);
    const template = childTemplate(component.children, scopePath);
    if (template) visit(template.componentId, `${template.pointer}/*`, depth + 1);
  };
  visit('root', '', 0);
  return shown;
});

function pathsShownBy(component: A2uiComponent): string[] {
  const { component: type, variant, options, columns } = component;
  // Nobody can read what a hidden field contains.
  if (type === 'TextField' && (variant === 'obscured' || isJsonObject(variant))) return [];
  // A table may leave out parts of its rows.
  if (type === 'DataTable' && columns !== undefined) return [];
  // What one chooses is the label.
  if (type === 'ChoicePicker' && !asOptions(options).every(({ label, value }) => label === value)) return [];
  return (TEXTS.get(type) ?? []).flatMap((property) => pathsIn(component[property]));
}

function pathsIn(written: unknown): string[] {
  if (isDataBinding(written)) return [written['@path']];
  if (!isFunctionCall(written) || written['@call'] !== 'formatString' || !isJsonObject(written.args))
    return [];
  const { args } = written;
  const placeholders = itemText(args.value ?? args.template).matchAll(/\$\{([^}]+)\}/g);
  return Array.from(placeholders, ([, name = '']) => name.trim()).filter(
    (name) => !Object.hasOwn(args, name),
  );
}
