/**
 * Unsaved input of forms. It outlives their views: a browser's Back button asks for no confirmation, and a dialog unmounts
 * the one that it covers. It may contain secrets, so it stays in memory.
 */
import { createContext, type SetStateAction, use, useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isHistoryMove } from '@/components/ui/layer/historyMoves';
import { keyId, type StateKey } from '@/loading/useKeyedInstance';
import { Modal } from '@/modal/modalManager';
import { askBeforeLeaving, noteReloadLoss } from '@/platform/reloadLosses';
import { captureAccount } from '@/sync/server/captureAccount';

/** The id of the dialog of `Modal` that contains the form. Its drafts end when it is closed. */
export const FormDialog = createContext('');

type Key = StateKey | null | undefined;

/**
 * Create one for each kind of form. A key names what the form belongs to, such as a machine's id. Give `isTyped` if a form is
 * kept before the user has typed anything.
 */
export function createFormDrafts<Form>(isTyped: (form: Form) => boolean = () => true) {
  const drafts = createDraftStore<Form>();
  const holdsTyped = () => drafts.forms().some(isTyped);
  noteReloadLoss(holdsTyped);
  askBeforeLeaving(holdsTyped);
  return {
    ...drafts,
    /**
     * Use it like `useState`, and call the third value once the form was saved or cancelled. That forgets the input as it
     * was rendered: what the user has typed since, while it was being saved, stays. So does the input of a dialog that closes
     * because the user pressed a browser's Back, unless it proves who the user is (`isProof`), such as a password.
     */
    useDraft: (
      key: Key,
      initial: Form,
      { isProof = false } = {},
    ): [form: Form, change: (next: SetStateAction<Form>) => void, forget: () => void] => {
      const draft = drafts.useForm(key);
      const change = (next: SetStateAction<Form>) => {
        const current = drafts.get(key) ?? initial;
        const changed = isUpdate(next) ? next(current) : next;
        if (changed !== current) drafts.set(key, changed);
      };
      const isKept = () => isHistoryMove() && !isProof;
      const forget = () => {
        if (drafts.get(key) === draft && !isKept()) drafts.set(key, null);
      };
      const dialog = use(FormDialog);
      const end = useEffectEvent(() => !isKept() && drafts.set(key, null));
      useEffect(() => {
        if (dialog) Modal.whenClosed(dialog, () => end());
      }, [dialog]);
      return [draft ?? initial, change, forget];
    },
  };
}

/** A draft is only available to the account in which it was written. */
function createDraftStore<Form>() {
  type Draft = { form: Form; isSameAccount: () => boolean };
  const store = createStore<ReadonlyMap<string, Draft>>(() => new Map());
  const get = (key: Key): Form | null => {
    const draft = store.getState().get(keyId(key));
    return draft?.isSameAccount() ? draft.form : null;
  };
  return {
    get,
    forms: () =>
      [...store.getState().values()].flatMap(({ form, isSameAccount }) => (isSameAccount() ? [form] : [])),
    useForm: (key: Key): Form | null => useStore(store, () => get(key)),
    set: (key: Key, form: Form | null) => {
      const drafts = new Map([...store.getState()].filter(([, { isSameAccount }]) => isSameAccount()));
      if (form === null) drafts.delete(keyId(key));
      else drafts.set(keyId(key), { form, isSameAccount: captureAccount() });
      store.setState(drafts, true);
    },
  };
}

function isUpdate<Form>(next: SetStateAction<Form>): next is (current: Form) => Form {
  return typeof next === 'function';
}
