import type { UiNode } from './uiSpec';
import { asOptions, asText, typedNumber } from './uiValues';

/** Adds the initial values of the bound controls to those that the seed already contains. */
export function collectBindings(
  nodes: readonly UiNode[],
  seed: Record<string, unknown> = {},
): Record<string, unknown> {
  for (const node of nodes) {
    const { type, bind, children = [], tabs = [] } = node;
    // These two would show a number all the same.
    const isEmpty = (name: string) => (type === 'slider' || type === 'stepper') && seed[name] === null;
    if (typeof bind === 'string' && (!Object.hasOwn(seed, bind) || isEmpty(bind))) {
      const value = initialValue(node);
      // An assignment to "__proto__" would change the prototype.
      if (value !== undefined) Object.defineProperty(seed, bind, { value, ...ORDINARY });
    }
    collectBindings(children, seed);
    for (const tab of tabs) collectBindings(tab.children, seed);
  }
  return seed;
}

const ORDINARY = { enumerable: true, configurable: true, writable: true };

/** The initial value of a control, which is what it shows. Undefined for any other node. */
export function initialValue({ type, value, min, options, multiple, numeric, tabs }: UiNode): unknown {
  switch (type) {
    case 'slider':
    case 'stepper':
      return [value, min].find((number) => typeof number === 'number') ?? 0;
    case 'toggle':
      return value === true;
    case 'checklist':
      return [];
    case 'select':
      if (multiple === true) return [value ?? []].flat();
      return value ?? asOptions(options)[0]?.value ?? null;
    case 'input':
      if (numeric) return typedNumber(asText(value)) ?? '';
      return typeof value === 'string' ? value : '';
    case 'tabs':
      return tabs?.[0]?.label;
    default:
      return undefined;
  }
}
