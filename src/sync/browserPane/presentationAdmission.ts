/**
 * Whether a pane is open, and how it is shown, as its host has numbered the changes. Reports arrive late, twice and out
 * of order: of each pane the newest observation is kept.
 */
import { windowStorage } from '@/platform/windowStorage';
import { PANE_STORAGE_KEYS } from '../settings/windowRecords';
import { DOCKED, type PanePresentation } from './paneTabs';

export type PresentationObservation = {
  /** The host's number for the change. */
  revision: number;
  open: boolean;
  presentation?: PanePresentation;
  /** The host reported the pane as closed. */
  dismissed: boolean;
};

/** The observation that counts, and whether the other windows could be notified of it if it was written. */
type AdmittedObservation = PresentationObservation & { persistence?: 'stored' | 'volatile' };

const REVISION_MAX = 0xffff_ffff;

/** Stands for a pane of which nothing is known. */
export const UNKNOWN_PRESENTATION: PresentationObservation = {
  revision: 0,
  open: false,
  presentation: DOCKED,
  dismissed: true,
};

export function isPresentationRevision(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= REVISION_MAX;
}

/** `scopeOf` names a pane together with its account and its machine: after a change of either nothing is known of it. */
export function createPanePresentationAdmission(scopeOf: (sessionId: string) => string) {
  const observations = new Map<string, PresentationObservation>();
  const read = (sessionId: string) => observations.get(scopeOf(sessionId));

  const write = (sessionId: string, next: PresentationObservation): AdmittedObservation => {
    const scope = scopeOf(sessionId);
    const current = observations.get(scope);
    const observation = current && isPreferred(current, next) ? current : next;
    observations.set(scope, observation);
    // Nobody reads the text: its change makes the other windows ask the host again.
    const hint = JSON.stringify({ scope, observation });
    const isStored = windowStorage.write(PANE_STORAGE_KEYS.presentationHint, hint);
    return { ...observation, persistence: isStored ? 'stored' : 'volatile' };
  };

  return {
    read,

    invalidate(sessionId: string): void {
      observations.delete(scopeOf(sessionId));
    },

    clear(): void {
      observations.clear();
    },

    /** Records what the host has acknowledged. */
    commit(sessionId: string, observation: PresentationObservation): AdmittedObservation {
      if (!isPresentationRevision(observation.revision)) {
        throw new Error('pane ACK requires a canonical u32 presentationRevision');
      }
      const current = read(sessionId);
      return current && current.revision > observation.revision ? current : write(sessionId, observation);
    },

    /** Records what the host has reported; a report without a valid revision changes nothing. */
    admit(
      sessionId: string,
      revision: unknown,
      open?: boolean,
      presentation?: PanePresentation,
    ): AdmittedObservation {
      const current = read(sessionId);
      if (!isPresentationRevision(revision)) return current ?? UNKNOWN_PRESENTATION;
      return write(sessionId, {
        revision,
        open: open ?? current?.open ?? false,
        presentation: presentation ?? current?.presentation,
        dismissed: open === false,
      });
    },
  };
}

function isPreferred(current: PresentationObservation, next: PresentationObservation): boolean {
  return current.revision === next.revision ? rank(current) >= rank(next) : current.revision > next.revision;
}

/** At one revision a close beats a docked pane, and that one a page over the whole screen. */
function rank({ dismissed, presentation }: PresentationObservation): number {
  if (dismissed) return 3;
  return presentation?.mode === 'docked' ? 2 : 1;
}
