/**
 * Keeps the scroll position of a document's list through every change of its rows: at the end, or at the row that the
 * reader sees. The scroll anchoring of browsers does the latter only in part: not at the very top, and not in all of
 * them.
 */
import { Component, type ReactNode } from 'react';
import {
  capturePrependAnchors,
  PREPEND_SHIFT_MIN_PX,
  type PrependAnchor,
  resolvePrependShift,
} from '../scroll/prependAnchors';
import { type ScrollAnchor, startScrollAnchor } from '../scroll/scrollAnchor';
import { seenTextsOf, selectedWordsIn, selectWords, shiftOfTexts } from '../scroll/seenTexts';
import type { StickToBottom } from '../scroll/stickToBottom';
import { LIVE_TAIL_SENTINEL_ID } from './chatRows';

type Props = {
  element: HTMLElement | null;
  stick: StickToBottom<HTMLElement>;
  /** Changes when a finished message replaces the streamed answer. */
  streamGeneration?: number;
  children: ReactNode;
};

type Seen = { rows: readonly PrependAnchor[]; streamed: ReturnType<typeof seenTextsOf> };

/** A class, since no hook runs right before React changes the document. */
export class PlaceKeeper extends Component<Props> {
  /** Handles the changes of height that happen without a render of the list. */
  private scrollAnchor: ScrollAnchor | null = null;
  /** What the user has selected in the streamed answer that this update replaces. */
  private selected: ReturnType<typeof selectedWordsIn> = null;

  override componentDidMount(): void {
    this.watchElement();
  }

  override getSnapshotBeforeUpdate(previous: Props): Seen | null {
    const { element, stick, streamGeneration } = this.props;
    // Rows that shrank have reduced the offset. Once this update adds a row, that would look as if the reader had
    // scrolled.
    stick.judgeScroll();
    if (!element) return null;
    const isReplacing = streamGeneration !== previous.streamGeneration;
    const streamedRow = isReplacing ? rowOf(element, LIVE_TAIL_SENTINEL_ID) : null;
    this.selected = selectedWordsIn(streamedRow);
    if (stick.isFollowing()) return null;
    // When the window is resized, the list renders before any size observer is called.
    this.scrollAnchor?.restore();
    const candidates = [...element.querySelectorAll<HTMLElement>('[data-anchor-key]')].map((row) => {
      const { top, height } = row.getBoundingClientRect();
      return { key: row.dataset.anchorKey ?? '', top, height };
    });
    const rows = capturePrependAnchors(candidates, element.getBoundingClientRect().top);
    return { rows, streamed: seenTextsOf(element, streamedRow) };
  }

  override componentDidUpdate(previous: Props, _state: unknown, seen: Seen | null): void {
    const { element, stick } = this.props;
    if (element !== previous.element) this.watchElement();
    if (element && this.selected) selectWords(element, this.selected);
    if (!element || !seen) {
      stick.contentChanged();
      return;
    }
    const textShift = shiftOfTexts(element, seen.streamed);
    // It also knows of what has changed within the row that the reader sees.
    if (textShift === null && this.scrollAnchor) {
      this.scrollAnchor.restore();
      return;
    }
    // Measured on screen, so that only what the browser's own anchoring has left over is written: a write would end a
    // running scroll.
    const shift =
      textShift ?? resolvePrependShift(seen.rows, (key) => rowTopOnScreen(element, key))?.shift ?? 0;
    if (Math.abs(shift) >= PREPEND_SHIFT_MIN_PX) element.scrollTop += shift;
    this.scrollAnchor?.note();
  }

  override componentWillUnmount(): void {
    this.scrollAnchor?.stop();
  }

  private watchElement(): void {
    const { element, stick } = this.props;
    this.scrollAnchor?.stop();
    this.scrollAnchor = element && startScrollAnchor(element, () => stick.isFollowing());
  }

  override render(): ReactNode {
    return this.props.children;
  }
}

/** Null for a row that is not rendered. */
export function rowTopOnScreen(list: HTMLElement, rowId: string): number | null {
  return rowOf(list, rowId)?.getBoundingClientRect().top ?? null;
}

export function rowOf(list: HTMLElement, rowId: string): Element | null {
  return list.querySelector(`[data-anchor-key="${CSS.escape(rowId)}"]`);
}
