/** A share container in memory, for tests and for trying the flow on a machine without a share extension. */
import { readShareDrafts, type ShareDraft } from './shareDraft';
import type { ShareInbox } from './shareInbox';

export function createMemoryShareInbox(drafts: readonly ShareDraft[] = []): ShareInbox {
  const records = new Map(drafts.map((draft) => [draft.id, JSON.stringify(draft)]));
  return {
    list: async (owner) =>
      JSON.stringify(readShareDrafts(`[${[...records.values()].join()}]`, owner || null)),
    save: async (id, _owner, json) => {
      records.set(id, json);
    },
    remove: async (id) => {
      records.delete(id);
    },
    returnToSource: async () => false,
  };
}
