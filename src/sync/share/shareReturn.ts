/** The app that the last share came from, while there is an offer to go back to it. */
import { create } from 'zustand';
import { shareInbox } from './shareInbox';

export const RETURN_BAR_MS = 15_000;

const UNNAMED_SOURCE = '来源应用';

export type ShareReturn = {
  /** Its display name; null while there is no offer. */
  source: string | null;
  /** When that last changed: a second share of the same app begins the offer anew. */
  at: number;
  set: (source: string | null) => void;
};

export const useShareReturn = create<ShareReturn>()((set) => ({
  source: null,
  at: 0,
  set: (source) => set({ source, at: Date.now() }),
}));

export function noteShareSent(sourceApp: string | undefined): void {
  if (shareInbox()?.returnToSource) useShareReturn.getState().set(sourceApp?.trim() || UNNAMED_SOURCE);
}
