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
    /**
     * Returns a reader of the scope, which gives the same one until a value that is looked up has changed. Besides the
     * names, these are the ones in templates within their values, as in the rows of a table. `local` hides the scope.
     */
    follow(names: readonly string[], local: UiScope): () => UiScope {
      const lookedUp = () =>
        names.flatMap((name) => [
          name,
          ...namesWithin(Object.hasOwn(local, name) ? local[name] : scope[name]),
        ]);
      let seen = scope;
      let watched = lookedUp();
      return () => {
        if (watched.some((name) => !Object.is(scope[name], seen[name]))) {
          seen = scope;
          watched = lookedUp();
        }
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
  const expressions = Object.entries(fields).flatMap(([field, value]) =>
    typeof value === 'string' && EXPRESSION_FIELDS.has(field) ? [...namesInExpression(value)] : [],
  );
  const names = [...expressions, ...namesWithin([fields, tabs.map(({ label }) => label)])];
  return [...new Set(typeof bind === 'string' ? [bind, ...names] : names)];
});

function namesWithin(value: unknown): readonly string[] {
  return typeof value === 'object' && value !== null ? namesInTemplatesOf(value) : [];
}

const namesInTemplatesOf = rememberEach((container: object): readonly string[] => {
  const names = new Set<string>();
  // A list of what is left to look at, since nobody knows how deep an agent's values are nested.
  const values: unknown[] = [container];
  while (values.length > 0) {
    const value = values.pop();
    if (typeof value === 'string') for (const name of namesInTemplate(value)) names.add(name);
    else if (typeof value === 'object' && value !== null) {
      for (const inner of Object.values(value)) values.push(inner);
    }
  }
  return [...names];
});
