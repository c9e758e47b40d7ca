import { asJsonObject } from '@/utils/json';
import type { UiNode } from './uiSpec';
import { asOptions, asText, finiteNumber, typedNumber } from './uiValues';

/** Adds the initial values of the bound controls to those that the seed already contains. */
export function collectBindings(
  nodes: readonly UiNode[],
  seed: Record<string, unknown> = {},
): Record<string, unknown> {
  for (const node of nodes) {
    const { bind, children = [], tabs = [] } = node;
    if (typeof bind === 'string') {
      const value = Object.hasOwn(seed, bind) ? shownOf(seed[bind], node) : initialValue(node);
      // An assignment to "__proto__" would change the prototype.
      if (value !== undefined) Object.defineProperty(seed, bind, { value, ...ORDINARY });
    }
    collectBindings(children, seed);
    for (const tab of tabs) collectBindings(tab.children, seed);
  }
  return seed;
}

/** The names that buttons set. */
export function namesSetIn(nodes: readonly UiNode[]): string[] {
  return nodes.flatMap(({ set, children = [], tabs = [] }) => [
    ...Object.keys(asJsonObject(set)),
    ...namesSetIn([...children, ...tabs.flatMap((tab) => tab.children)]),
  ]);
}

/** A value of the seed as the control shows it: the agent gets a number where the user sees one, even if it is a text here. */
function shownOf(value: unknown, node: UiNode): unknown {
  switch (node.type) {
    case 'slider':
    case 'stepper':
      return finiteNumber(value ?? undefined) ?? initialValue(node);
    case 'toggle':
      return value === true || value === 'true';
    case 'select': {
      const option = asOptions(node.options).find((option) => asText(option.value) === asText(value));
      return node.multiple === true ? value : (option?.value ?? value);
    }
    default:
      return node.type === 'input' && node.numeric ? initialValue({ ...node, value }) : value;
  }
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
