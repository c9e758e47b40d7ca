/** The named values of a panel. Its controls write them, and each node only reacts to those that it reads. */
import { createListeners } from '@/utils/listeners';
import { rememberEach } from '@/utils/remember';
import { extendScope, namesInExpression, namesInTemplate, type UiScope } from './uiExpression';
import type { UiNode } from './uiSpec';

export type PanelState = ReturnType<typeof createPanelState>;

/** Begins the names of what controls without a key keep. No expression can read them. */
const OWN = '\0';

/** `wasUsed` says whether the user has already changed some of the values. */
export function createPanelState(seed: UiScope, wasUsed = false) {
  const listeners = createListeners('inline ui panel');
  let scope = seed;
  let isUsed = wasUsed;
  return {
    subscribe: listeners.subscribe,
    scope: () => scope,
    isUsed: () => isUsed,
    set(values: UiScope): void {
      scope = extendScope(scope, values);
      isUsed = true;
      listeners.emit();
    },
    /** What a control without a key has kept. */
    own: (control: string) => scope[OWN + control],
    keepOwn(control: string, value: unknown): void {
      scope = extendScope(scope, Object.fromEntries([[OWN + control, value]]));
      listeners.emit();
    },
    /**
     * Returns a function that reads the scope. It returns the same object until a value changes that is looked up.
     * Besides the given names, these are the names in templates within their values, as in the cells of a table.
     * `local` overrides the scope.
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

/** The initial values of the new panel, except for names that the old panel has too, which keep their values. */
export function keepValues(seed: UiScope, old: UiScope): UiScope {
  return Object.fromEntries(
    Object.entries(seed).map(([name, value]) => [name, Object.hasOwn(old, name) ? old[name] : value]),
  );
}

/** The same for a panel of the same document, whose controls without a key are the same too. */
export function restoreValues(seed: UiScope, old: UiScope): UiScope {
  const own = Object.entries(old).filter(([name]) => name.startsWith(OWN));
  return extendScope(keepValues(seed, old), Object.fromEntries(own));
}

const EXPRESSION_FIELDS: ReadonlySet<string> = new Set(['if', 'each', 'disabled', 'highlight']);

/** The names that a node reads when it renders, without those of its children. */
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
  // A stack instead of recursion, since an agent's values may be nested to any depth.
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
