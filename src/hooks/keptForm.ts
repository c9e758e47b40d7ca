/**
 * What a form on a page holds. Whoever leaves the page without saving finds it as it was, and a browser asks before it
 * reloads. It is kept in memory only, since it may contain secrets.
 */
import type { Dispatch, SetStateAction } from 'react';
import { create } from 'zustand';
import { askBeforeLeaving } from '@/platform/reloadApp';
import { captureAccount } from '@/sync/server/captureAccount';
import { withEntry } from '@/utils/mapEntries';
import { plainDataEqual } from '@/utils/plainDataEqual';

type Kept<Value> = { value: Value; isSameAccount: () => boolean };

/** Returns a hook like `useState`. Its key tells forms of one kind apart, such as those of several tasks. */
export function keptForm<Value>(empty: Value) {
  const useForms = create<{ forms: ReadonlyMap<string, Kept<Value>> }>(() => ({ forms: new Map() }));
  const heldIn = (kept: Kept<Value> | undefined) => (kept?.isSameAccount() ? kept.value : empty);
  askBeforeLeaving(() =>
    [...useForms.getState().forms.values()].some((kept) => !plainDataEqual(heldIn(kept) ?? {}, empty ?? {})),
  );
  return function useKeptForm(key = ''): [Value, Dispatch<SetStateAction<Value>>] {
    const value = useForms(({ forms }) => heldIn(forms.get(key)));
    const setValue = (change: SetStateAction<Value>) =>
      useForms.setState(({ forms }) => {
        const next = change instanceof Function ? change(heldIn(forms.get(key))) : change;
        return { forms: withEntry(forms, key, { value: next, isSameAccount: captureAccount() }) };
      });
    return [value, setValue];
  };
}
