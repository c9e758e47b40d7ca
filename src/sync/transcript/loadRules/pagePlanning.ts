/** Where the next page of a transcript begins, and how it joins the resident window. */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { SessionMessages } from '../../store/types';
import { isStoredMessage } from '../items/timelineWindow';

/** "newer": the page begins within the window, and continues it. */
export type PageKind = 'anchor' | 'older' | 'newer' | 'tail';

export type PageRequestInput = {
  intent: 'latest' | 'older';
  initialOffset: number;
  /** The machine pages by sequence number. */
  useV2Window: boolean;
  residentNextBeforeSeq: number | null | undefined;
  aroundMessageId?: string;
};

export function planPageRequest(input: PageRequestInput): { kind: PageKind; beforeSeq: number | null } {
  if (input.aroundMessageId) return { kind: 'anchor', beforeSeq: null };
  if (input.intent !== 'older' && input.initialOffset <= 0) return { kind: 'tail', beforeSeq: null };
  const beforeSeq = input.residentNextBeforeSeq ?? 0;
  return { kind: 'older', beforeSeq: input.useV2Window && beforeSeq > 0 ? beforeSeq : null };
}

export type PagePublicationInput = {
  kind: PageKind;
  resetViewport: boolean;
  /** The machine has started a new ledger. */
  epochReset: boolean;
  residentCanonicalIds: ReadonlySet<string>;
  /** The rows of the page that are shown. */
  pageRowIds: readonly string[];
  residentIsPlaceholder: boolean;
  /**
   * The resident window doesn't reach the newest row. It also contains what the user sent from it, so that a common
   * record proves nothing.
   */
  residentHasNewer: boolean;
};

export type PagePublication = {
  /** The cursor continues from the page's revision. */
  adoptRevision: boolean;
  /** The page replaces the resident window instead of joining it. */
  replaceResident: boolean;
};

export function planPagePublication(input: PagePublicationInput): PagePublication {
  if (input.epochReset) return { adoptRevision: true, replaceResident: true };
  switch (input.kind) {
    case 'anchor':
      return { adoptRevision: false, replaceResident: true };
    case 'older':
    case 'newer':
      return { adoptRevision: false, replaceResident: false };
    case 'tail':
      return {
        adoptRevision: true,
        replaceResident:
          input.resetViewport ||
          input.residentIsPlaceholder ||
          input.residentHasNewer ||
          !touchesResident(input),
      };
  }
}

/** Whether the page has a record in common with the window. Without one, messages may be missing between them. */
function touchesResident({ residentCanonicalIds, pageRowIds }: PagePublicationInput): boolean {
  if (residentCanonicalIds.size === 0) return false;
  return pageRowIds.length === 0 || pageRowIds.some((id) => residentCanonicalIds.has(id));
}

type RowPlace = { id: string; seq?: number; createdAt: number };

/**
 * Whether the newest page lacks a message within its range. For machines without epochs, this is the only sign of a
 * rewind.
 * @param loaded the window when the page was requested
 * @param rows the newest first
 */
export function lacksLoadedMessages(
  loaded: Pick<SessionMessages, 'messages'>,
  rows: readonly RowPlace[],
  hasOlder: boolean,
): boolean {
  const ids = new Set(rows.map(({ id }) => id));
  const oldest = rows.at(-1);
  return loaded.messages.filter(isStoredMessage).some((message) => {
    if (ids.has(message.realID)) return false;
    return hasOlder && oldest ? inLedgerOrder(message, oldest) > 0 : !hasOlder;
  });
}

export function viewportOnOpenSession(): Pick<SessionMessages, 'windowDirection' | 'hasNewerMessages'> {
  return { windowDirection: 'latest', hasNewerMessages: false };
}

export function viewportOnLoadOlder(): Pick<SessionMessages, 'windowDirection'> {
  return { windowDirection: 'older' };
}
