/**
 * Tells how much of a request has not been on screen, so that the button that allows it can say so. A request may have
 * several parts: the card of the tool that waits shows a change to a file better than the request itself.
 */
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { Dimensions, type View } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { systemClock } from '@/utils/clock';
import { createKeyedListeners } from '@/utils/listeners';
import { RecentMap } from '@/utils/RecentMap';
import { randomUUID } from '@/utils/randomUUID';
import { rememberEach } from '@/utils/remember';
import { lookRegularly } from '../regularLooks';
import { linesOutside, type Stretch, shownBetween, withStretch } from './seenLines';

export type PartName = 'card' | 'rows' | 'rowsBelow';

type Part = {
  seen: readonly Stretch[];
  /** Lines that are there to be scrolled to. Null before the first looks. */
  unseen: number | null;
  folded: FoldedLines;
};

export type FoldedLines = {
  /** Lines that are only shown here, on request. */
  here: number;
  /** Lines that the tool's card shows too. */
  inCard: number;
};

const REQUESTS_KEPT = 100;
/** By then everything has been looked at twice. Nothing can be answered that early. */
const SETTLED_AFTER_MS = 400;
const LINE_HEIGHT = ui.type.label.lineHeight;
const UNSEEN: Part = { seen: [], unseen: null, folded: { here: 0, inCard: 0 } };

/** The parts are kept while they are off the screen, since what was read stays read. */
const requests = new RecentMap<string, Map<PartName, Part>>(REQUESTS_KEPT);
const changes = createKeyedListeners<string>('request sight');

function change(requestId: string, name: PartName, change: Partial<Part>): void {
  const parts = requests.get(requestId) ?? new Map<PartName, Part>();
  parts.set(name, { ...(parts.get(name) ?? UNSEEN), ...change });
  requests.set(requestId, parts);
  changes.emit(requestId);
}

function unseenLinesOf(requestId: string | null): number {
  const { card, ...own } = Object.fromEntries(requests.peek(requestId ?? '') ?? []);
  let lines = 0;
  let inCard = 0;
  for (const { unseen, folded } of Object.values(own)) {
    lines += (unseen ?? 0) + folded.here;
    inCard += folded.inCard;
  }
  return lines + Math.min(inCard, card?.unseen ?? inCard);
}

/** The id here of a request that has none of its own. */
export const sightIdOf = rememberEach((_request: object) => randomUUID());

/** How many lines of the request have not been on screen. Zero for null, and until that can be told. */
export function useUnseenLines(requestId: string | null): number {
  return useSight(requestId, unseenLinesOf) ?? 0;
}

/** Whether the card of the tool that waits shows the request too. It mostly does, so true until that can be told. */
export function useIsInToolCard(requestId: string | null): boolean {
  return useSight(requestId, (id) => requests.peek(id ?? '')?.has('card') === true) ?? true;
}

/** Null until all parts of the request have been looked at. */
function useSight<Fact extends number | boolean>(
  requestId: string | null,
  read: (requestId: string | null) => Fact,
): Fact | null {
  const [settledId, setSettledId] = useState<string | null>(null);
  useEffect(() => systemClock.after(SETTLED_AFTER_MS, () => setSettledId(requestId)), [requestId]);
  const subscribe = useCallback(
    (listener: () => void) => changes.subscribe(requestId ?? '', listener),
    [requestId],
  );
  const fact = useSyncExternalStore(subscribe, () => read(requestId));
  return settledId === requestId ? fact : null;
}

/** The label of the button that allows a request. */
export function approvalLabel(answer: string, unseenLines: number): string {
  return unseenLines > 0 ? t('toolView.answerUnseen', { answer, count: unseenLines }) : answer;
}

/** For the `ref` of the view that shows this part. Null while there is nothing to answer. */
export function useRequestPart(requestId: string | null, name: PartName) {
  const [view, setView] = useState<View | null>(null);
  useEffect(
    () => (view && requestId !== null ? watchPart(view, requestId, name) : undefined),
    [view, requestId, name],
  );
  return requestId === null ? undefined : setView;
}

export function noteFolded(requestId: string, name: PartName, folded: FoldedLines): void {
  change(requestId, name, { folded });
}

type Look = { height: number; shown: Stretch };

function watchPart(view: View, requestId: string, name: PartName): () => void {
  const element = viewElement(view);
  let before: Stretch | null = null;
  let isOver = false;
  const judge = ({ height, shown }: Look) => {
    if (isOver || height === 0) return;
    const part = requests.get(requestId)?.get(name) ?? UNSEEN;
    const added = shownBetween(before, shown);
    const isFirst = before === null;
    before = shown;
    if (isFirst) return;
    const seen = added ? withStretch(part.seen, added) : part.seen;
    const unseen = linesOutside(seen, height, LINE_HEIGHT);
    if (seen !== part.seen || unseen !== part.unseen) change(requestId, name, { seen, unseen });
  };
  const look = (isStill = false) => {
    // Nothing else is shown then, and reading the styles of everything around takes long.
    if (isStill) return;
    if (element) judge(lookAt(element));
    else
      view.measureInWindow((_x, y, _width, height) =>
        judge(stretchOf(y, height, 0, Dimensions.get('window').height)),
      );
  };
  look();
  const stopLooking = lookRegularly(look);
  return () => {
    isOver = true;
    stopLooking();
  };
}

function lookAt(element: HTMLElement): Look {
  const { top, height } = element.getBoundingClientRect();
  let from = 0;
  let to = window.innerHeight;
  // Only what lies in every scrolling frame around it can be seen.
  for (let frame = element.parentElement; frame; frame = frame.parentElement) {
    const { overflowY, scrollPaddingTop } = getComputedStyle(frame);
    if (overflowY === 'visible') continue;
    const box = frame.getBoundingClientRect();
    // What a header covers is no place to scroll to either.
    from = Math.max(from, box.top + (Number.parseFloat(scrollPaddingTop) || 0));
    to = Math.min(to, box.bottom);
  }
  return stretchOf(top, height, from, to);
}

function stretchOf(top: number, height: number, from: number, to: number): Look {
  const place = (y: number) => Math.min(Math.max(y - top, 0), height);
  return { height, shown: [place(from), place(to)] };
}
