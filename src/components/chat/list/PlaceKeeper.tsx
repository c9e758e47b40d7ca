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
import type { StickToBottom } from '../scroll/stickToBottom';

type Props = { element: HTMLElement | null; stick: StickToBottom<HTMLElement>; children: ReactNode };

/** A class, since no hook runs right before React changes the document. */
export class PlaceKeeper extends Component<Props> {
  /** Handles the changes of height that happen without a render of the list. */
  private scrollAnchor: ScrollAnchor | null = null;

  override componentDidMount(): void {
    this.watchElement();
  }

  override getSnapshotBeforeUpdate(): readonly PrependAnchor[] | null {
    const { element, stick } = this.props;
    // Rows that shrank have reduced the offset. Once this update adds a row, that would look as if the reader had
    // scrolled.
    stick.judgeScroll();
    if (!element || stick.isFollowing()) return null;
    // When the window is resized, the list renders before any size observer is called.
    this.scrollAnchor?.restore();
    const candidates = [...element.querySelectorAll<HTMLElement>('[data-anchor-key]')].map((row) => {
      const { top, height } = row.getBoundingClientRect();
      return { key: row.dataset.anchorKey ?? '', top, height };
    });
    return capturePrependAnchors(candidates, element.getBoundingClientRect().top);
  }

  override componentDidUpdate(
    previous: Props,
    _state: unknown,
    anchors: readonly PrependAnchor[] | null,
  ): void {
    const { element, stick } = this.props;
    if (element !== previous.element) this.watchElement();
    if (!element || !anchors) {
      stick.contentChanged();
      return;
    }
    // Measured on screen, so that only what the browser's own anchoring has left over is written: a write would end a
    // running scroll.
    const shift = resolvePrependShift(anchors, (key) => rowTopOnScreen(element, key))?.shift ?? 0;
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
  return list.querySelector(`[data-anchor-key="${CSS.escape(rowId)}"]`)?.getBoundingClientRect().top ?? null;
}
