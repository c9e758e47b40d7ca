/** The contract between the chat list and what scrolls it: a phone's list, or an element of the document. */
import type { ReactElement, Ref } from 'react';
import type { CompleteMetrics } from '../scroll/scrollMetrics';
import type { ChatRow } from './chatRows';

/** The start counts as reached within so many heights of the viewport. */
export const START_REACHED_VIEWPORTS = 0.5;
/** How far down the viewport a row that was jumped to stands. */
export const JUMP_VIEW_POSITION = 0.3;
export const SCROLL_EVENT_INTERVAL_MS = 16;

/** Loads an older page, and calls the hook right before the page is put in. True when that changed the messages. */
export type OlderPageLoad = (beforePublish: () => void) => Promise<boolean>;

export type ScrollSurface = {
  isFollowing(): boolean;
  /** Goes to the end and follows it. */
  scrollToTail(animated: boolean): void;
  /** Stops following the end, and draws every row, since one of them is about to be scrolled to. */
  leaveTail(): void;
  /** Follows the end again, unless that is further away than a reader who follows it would be. */
  followIfNearTail(): void;
  /** Goes to where the last so many pixels begin, if they don't fit into the viewport. False if they do. */
  scrollToLast(heightPx: number): boolean;
  /** False also while its own height is not known. */
  isLowerThan(heightPx: number): boolean;
  /** Does nothing for a row that is not there. */
  scrollToRow(rowId: string, animated: boolean): void;
  keepPlaceDuring(load: OlderPageLoad): Promise<void>;
};

export type ChatScrollerProps = {
  ref: Ref<ScrollSurface>;
  rows: readonly ChatRow[];
  renderRow: (row: ChatRow) => ReactElement;
  header: ReactElement;
  footer: ReactElement;
  startsAtTail: boolean;
  /** A persona's glass header lies over the list. */
  isUnderGlass: boolean;
  /** For every scroll, and for content that grows while the reader is away from its end. */
  onMoved: (metrics: CompleteMetrics) => void;
  onStartReached: () => void;
  onRowsSeen: (rowIds: readonly string[]) => void;
};
