/**
 * Holds the draft that a screen shows: loads, edits, discards and sends it for the signed-in account.
 *
 * Container calls, uploads and machine calls take their time, and meanwhile the user types, leaves the app or signs into
 * another account. One send or discard runs at a time; saves follow one another in the order of the edits, and everything
 * else waits for them; a load that another step has overtaken changes nothing.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { AsyncLock } from '@/utils/AsyncLock';
import { errorText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { MachineOfflineError } from '../socket/machineOffline';
import type { DeliverShareRequest } from './deliverShare';
import { canAccessShare, personaOn, readShareDrafts, type ShareDraft, type ShareTarget } from './shareDraft';
import { isShareContainerMissing, type ShareInbox } from './shareInbox';

type ShareDraftState = {
  /** The signed-in account on its server; null while signed out. */
  owner: string | null;
  draft: ShareDraft | null;
  /** The drafts of this owner have been read from the container. */
  loaded: boolean;
  /** Empty when there is none. */
  error: string;
  /** A send or a discard is under way. */
  busy: boolean;
  /** The build has the container's native module, but there is no container. */
  unavailable: boolean;
};

export type ShareDraftServices = {
  inbox: () => ShareInbox | null;
  /** The owner at this very moment, which the screen may not know yet. */
  currentOwner: () => string | null;
  /** Gives a check that throws once the socket speaks for another account. */
  captureIdentity: () => () => void;
  personaMachineId: () => string;
  knownWobba: (id: string) => boolean;
  deliver: (request: DeliverShareRequest) => Promise<ShareTarget | null>;
};

const ACCOUNT_CHANGED = '账号已改变';

/** The machine's id, by which the failure calls it, says nothing to a person. */
function reasonOf(failure: unknown): string {
  return failure instanceof MachineOfflineError ? '电脑未连接' : errorText(failure);
}

type DraftStore = Pick<ShareInbox, 'save' | 'remove'>;

/** Stands in for the container of a question that was begun here, which needs none to be sent. */
const NOWHERE: DraftStore = { save: async () => {}, remove: async () => {} };

export function createShareDraftHolder({
  inbox,
  currentOwner,
  captureIdentity,
  personaMachineId,
  knownWobba,
  deliver,
}: ShareDraftServices) {
  const state: StoreApi<ShareDraftState> = createStore(() => ({
    owner: null,
    draft: null,
    loaded: false,
    error: '',
    busy: false,
    unavailable: false,
  }));
  const saves = new AsyncLock();
  const earlierSaves = () => saves.inLock(() => {});
  /** The ids of drafts that were begun here. */
  const localIds = new Set<string>();
  let requestedId: string | undefined;
  /** Incremented by whatever makes the loads under way out of date. */
  let generation = 0;
  let isLocked = false;

  const ownerNow = () => state.getState().owner;

  function show(draft: ShareDraft | null): void {
    state.setState({ draft, ...(draft?.lastError && { error: draft.lastError }) });
  }

  /** What an operation of the user needs: the shown draft, if it is this account's, and nothing else under way. */
  function editableDraft(): { container: DraftStore; draft: ShareDraft; owner: string } | null {
    const { draft, owner } = state.getState();
    if (!draft || !owner || isLocked || !canAccessShare(draft, owner)) return null;
    const container = localIds.has(draft.id) ? NOWHERE : inbox();
    return container && { container, draft, owner };
  }

  async function operate<T>(operation: () => Promise<T>): Promise<T> {
    isLocked = true;
    generation += 1;
    const operationOf = generation;
    state.setState({ busy: true });
    try {
      return await operation();
    } finally {
      isLocked = false;
      state.setState({ busy: false });
      // Another account or draft was requested meanwhile, and could not be loaded.
      if (generation !== operationOf) void reload();
    }
  }

  async function reload(): Promise<void> {
    const container = inbox();
    if (!container || isLocked || state.getState().unavailable) {
      state.setState({ loaded: true });
      return;
    }
    const loadOf = generation;
    const isStale = () => isLocked || generation !== loadOf;
    try {
      await earlierSaves();
      if (isStale()) return;
      const owner = ownerNow();
      const json = await container.list(owner ?? '');
      if (isStale()) return;
      let found = chooseDraft(readShareDrafts(json, owner));
      if (found && owner && !found.owner) {
        found = { ...found, owner };
        await container.save(found.id, owner, JSON.stringify(found));
        if (isStale()) return;
      }
      state.setState({ loaded: true });
      adopt(found);
    } catch (error) {
      if (isStale()) return;
      if (isShareContainerMissing(error)) state.setState({ unavailable: true, draft: null, loaded: true });
      else state.setState({ error: String(error), loaded: true });
    }
  }

  /**
   * A question that the user is writing is replaced only by a draft that was requested, never by one that happens to
   * wait.
   */
  function chooseDraft(drafts: readonly ShareDraft[]): ShareDraft | null {
    const requested = drafts.find(({ id }) => id === requestedId);
    return requested ?? (isWritingLocally() ? null : (drafts[0] ?? null));
  }

  function isWritingLocally(): boolean {
    return localIds.has(state.getState().draft?.id ?? '');
  }

  function adopt(found: ShareDraft | null): void {
    const { draft: current } = state.getState();
    if (!found && isWritingLocally()) return;
    // What was typed meanwhile may not be saved yet.
    const isEdited = found && found.id === current?.id && !found.target;
    show(isEdited ? { ...found, prompt: current.prompt, selection: current.selection } : found);
  }

  return {
    state,
    reload,
    locked: () => isLocked,
    setError: (error: string) => state.setState({ error }),

    /** Begins anew for this account and, where one is given, this draft. */
    open(owner: string | null, draftId: string | undefined): void {
      generation += 1;
      requestedId = draftId;
      state.setState({ owner, draft: null, error: '', loaded: false });
      void reload();
    },

    /** Does nothing once a send has fixed the message and its conversation. */
    editDraft(changes: Partial<Pick<ShareDraft, 'prompt' | 'selection'>>): void {
      const current = editableDraft();
      if (!current || current.draft.target) return;
      const { container, owner } = current;
      const draft = { ...current.draft, ...changes, owner };
      show(draft);
      const save = async () => {
        if (ownerNow() !== owner) throw new Error(ACCOUNT_CHANGED);
        await container.save(draft.id, owner, JSON.stringify(draft));
      };
      saves.inLock(save).catch((error) => {
        if (ownerNow() === owner) state.setState({ error: String(error) });
      });
    },

    /** Whether there was anything to discard. */
    async discard(): Promise<boolean> {
      const current = editableDraft();
      if (!current) return false;
      const { container, draft, owner } = current;
      return operate(async () => {
        await earlierSaves();
        if (ownerNow() !== owner) throw new Error(ACCOUNT_CHANGED);
        await container.remove(draft.id, owner);
        if (ownerNow() === owner) show(null);
        return true;
      });
    },

    /** Null when nothing was sent; `error` then says why. */
    async send(wobbaId?: string): Promise<ShareTarget | null> {
      const current = editableDraft();
      if (!current) return null;
      const { container, draft, owner } = current;
      const checkIdentity = captureIdentity();
      const machineId = personaMachineId();
      const checkOwner = () => {
        if (ownerNow() !== owner || currentOwner() !== owner)
          throw new Error(`${ACCOUNT_CHANGED}，已停止发送`);
        checkIdentity();
      };
      return operate(async () => {
        state.setState({ error: '' });
        try {
          const target = await deliver({
            draft,
            owner,
            machineId,
            wobbaId: wobbaId ?? personaOn(machineId, draft.selection) ?? '',
            knownWobba,
            checkOwner,
            persist: async (record) => {
              await earlierSaves();
              checkOwner();
              await container.save(record.id, owner, JSON.stringify(record));
              checkOwner();
              show(record);
            },
            remove: async (id) => {
              await container.remove(id, owner);
            },
          });
          if (ownerNow() === owner) show(null);
          return target;
        } catch (error) {
          if (ownerNow() === owner) keepFailure(draft.id, owner, reasonOf(error), container);
          return null;
        }
      });
    },

    /** A question begins: with the draft that is shown, else with a new one. Null while signed out. */
    startDraft(): ShareDraft | null {
      const { draft: current, owner } = state.getState();
      if (current || !owner || isLocked) return current;
      const draft: ShareDraft = { id: randomUUID(), text: '', files: [], origin: 'quick', owner };
      localIds.add(draft.id);
      show(draft);
      return draft;
    },
  };

  /** The draft keeps the reason, so that it shows when the screen is opened again. */
  function keepFailure(id: string, owner: string, lastError: string, container: DraftStore): void {
    state.setState({ error: lastError });
    const { draft } = state.getState();
    if (draft?.id !== id || draft.phase === 'sent') return;
    const failed = { ...draft, lastError };
    show(failed);
    // Without the reason, the draft can be sent again all the same.
    saves.inLock(() => container.save(id, owner, JSON.stringify(failed))).catch(() => {});
  }
}
