/** The named values of one panel. Its controls write them, and each node hears only of those that it reads. */
import { createListeners } from '@/utils/listeners';
import { rememberEach } from '@/utils/remember';
import { extendScope, namesInExpression, namesInTemplate, type UiScope } from './uiExpression';
import type { UiNode } from './uiSpec';

export type PanelState = ReturnType<typeof createPanelState>;

export function createPanelState(seed: UiScope) {
  const listeners = createListeners('inline ui panel');
  let scope = seed;
  return {
    subscribe: listeners.subscribe,
    scope: () => scope,
    set(values: UiScope): void {
      scope = extendScope(scope, values);
      listeners.emit();
    },
    /** Returns a reader of the scope, which gives the same one until a value under these names has changed. */
    follow(names: readonly string[]): () => UiScope {
      let seen = scope;
      return () => {
        if (names.some((name) => !Object.is(scope[name], seen[name]))) seen = scope;
        return seen;
      };
    },
  };
}

/** The values of the new panel, with those that were set in the old one where both have them. */
export function keepValues(seed: UiScope, old: UiScope): UiScope {
  return Object.fromEntries(
    Object.entries(seed).map(([name, value]) => [name, Object.hasOwn(old, name) ? old[name] : value]),
  );
}

const EXPRESSION_FIELDS: ReadonlySet<string> = new Set(['if', 'each', 'disabled', 'highlight']);

/** The names that a node reads when it is drawn, without the nodes inside it. */
export const namesReadBy = rememberEach(({ type, children, tabs = [], bind, ...fields }: UiNode) => {
  const names = new Set<string>(typeof bind === 'string' ? [bind] : []);
  const add = (found: Iterable<string>) => {
    for (const name of found) names.add(name);
  };
  for (const [field, value] of Object.entries(fields)) {
    if (typeof value === 'string' && EXPRESSION_FIELDS.has(field)) add(namesInExpression(value));
  }
  // A list of what is left to look at, since nobody knows how deep an agent's values are nested.
  const values: unknown[] = [fields, tabs.map(({ label }) => label)];
  while (values.length > 0) {
    const value = values.pop();
    if (typeof value === 'string') add(namesInTemplate(value));
    else if (typeof value === 'object' && value !== null) {
      for (const inner of Object.values(value)) values.push(inner);
    }
  }
  return [...names];
});
