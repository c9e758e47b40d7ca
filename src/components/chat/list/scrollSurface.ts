/** The contract between the chat list and what scrolls it: a phone's list, or an element of the document. */
import type { ReactElement, Ref } from 'react';
import type { FoundWords } from '../scroll/foundWords';
import type { ReaderPlace } from '../scroll/readerPlace';
import type { CompleteMetrics } from '../scroll/scrollMetrics';
import type { ChatRow } from './chatRows';

/**
 * The start counts as reached within this many viewport heights, and so does the end of a window that lacks newer
 * messages.
 */
export const START_REACHED_VIEWPORTS = 0.5;
/** Where a jump puts its row in the viewport, from 0 at the top to 1 at the bottom. */
export const JUMP_VIEW_POSITION = 0.3;
export const SCROLL_EVENT_INTERVAL_MS = 16;

/**
 * Loads an older or a newer page, and calls the callback right before the page is published. Resolves to true if that
 * changed the messages.
 */
export type PageLoad = (beforePublish: () => void) => Promise<boolean>;

export type ScrollSurface = {
  isFollowing(): boolean;
  /** Scrolls to the end and follows it. */
  scrollToTail(animated: boolean): void;
  /** Stops following the end, and renders every row, since one of them is about to be scrolled to. */
  leaveTail(): void;
  /** Follows the end again, unless that is further away than a reader who follows it would be. */
  followIfNearTail(): void;
  /**
   * Scrolls to where the last `heightPx` pixels begin. Returns false, without scrolling, if they fit into the viewport.
   */
  scrollToLast(heightPx: number): boolean;
  /** Whether the viewport is lower than this; false while its height is unknown. */
  isLowerThan(heightPx: number): boolean;
  /** Does nothing for a row that is not there. */
  scrollToRow(rowId: string, animated: boolean): void;
  /** Does the same for words in a row, and marks them if it can. */
  scrollToWords(rowId: string, found: FoundWords, animated: boolean): void;
  keepPlaceDuring(load: PageLoad): Promise<void>;
  /**
   * Null below the rows, as in a long request. Undefined while the list has not been measured, or has another width, for
   * which its rows have yet to render.
   */
  readerPlace(width: number): ReaderPlace | null | undefined;
  /** Scrolls to where the reader was before the list got another width. Does nothing if the row is not there. */
  showPlace(place: ReaderPlace): void;
  /** Scrolls to where the reader was in another list, whatever its size. Returns false if the row is not there yet. */
  returnTo(place: ReaderPlace): boolean;
};

export type ChatScrollerProps = {
  ref: Ref<ScrollSurface>;
  rows: readonly ChatRow[];
  renderRow: (row: ChatRow) => ReactElement;
  header: ReactElement;
  footer: ReactElement;
  startsAtTail: boolean;
  /** Where the reader was before another layout mounted the list anew. */
  startPlace: ReaderPlace | null;
  /** A persona's glass header lies over the list. */
  isUnderGlass: boolean;
  /** How much of the list's top lies under the page's header. */
  coveredTop: number;
  /** Called for every scroll, and for content that grows while the reader is away from its end. */
  onMoved: (metrics: CompleteMetrics) => void;
  onStartReached: () => void;
  onRowsSeen: (rowIds: readonly string[]) => void;
};
