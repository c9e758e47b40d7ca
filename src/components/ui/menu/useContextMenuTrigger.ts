/**
 * Opens a context menu on a secondary click, and finds its position. Phones have no such click and use a long
 * press.
 */
import { useCallback } from 'react';
import type { LayoutRect } from '../layout/computeLayout';
import type { AnchorRef } from '../popover/useAnchorRect';
import { ContextMenu, type ContextMenuEntry, type ContextMenuPoint } from './contextMenu';

type PositionedEvent = { nativeEvent?: { pageX?: number; pageY?: number } };

export type SecondaryClick = {
  nativeEvent: { pageX?: number; pageY?: number; pointerType?: string };
  preventDefault(): void;
  stopPropagation(): void;
};

/** Recorded before the press takes effect, since on a Mac the secondary click itself selects the word under it. */
let pressedOnSelectedText = false;

if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  document.addEventListener('pointerdown', notePress, listen);
  document.addEventListener('keydown', notePress, listen);
}

/**
 * Returns the handler for a view's `onContextMenu`. Without entries, or on selected text, the browser shows
 * its own menu.
 */
export function useContextMenuTrigger(
  build: () => readonly ContextMenuEntry[] | null,
  { width, opensByTouch = false }: { width?: number; opensByTouch?: boolean } = {},
): (event: SecondaryClick) => void {
  // Rows of long lists get it as a prop, so its identity matters.
  return useCallback(
    (event) => {
      const { pageX = 0, pageY = 0, pointerType } = event.nativeEvent;
      // Browsers send this event for a long touch too, for which most views have a handler of their own.
      if ((pointerType === 'touch' && !opensByTouch) || pressedOnSelectedText) return;
      const entries = build();
      if (!entries?.length) return;
      event.preventDefault();
      event.stopPropagation();
      ContextMenu.open({ point: { x: pageX, y: pageY }, entries, width });
    },
    [build, width, opensByTouch],
  );
}

/** An event from the keyboard has no position, so the anchor's is used. Nothing calls it yet. */
export function measureEventOrAnchorPoint(
  event: PositionedEvent | undefined,
  anchor: AnchorRef,
  onPoint: (point: ContextMenuPoint) => void,
): void {
  const { pageX: x, pageY: y } = event?.nativeEvent ?? {};
  if (x && y) onPoint({ x, y });
  else void measureAnchorPoint(anchor).then(onPoint);
}

/** Returns the point at the lower start corner of the view. */
export async function measureAnchorPoint(view: AnchorRef): Promise<ContextMenuPoint> {
  const anchor = await measureAnchorRect(view);
  return { x: anchor.x, y: anchor.y + anchor.height, anchor };
}

/** Returns zeros for a view that can't be measured. */
export function measureAnchorRect({ current: view }: AnchorRef): Promise<LayoutRect> {
  return new Promise((resolve) => {
    const measured = (x = 0, y = 0, width = 0, height = 0) => resolve({ x, y, width, height });
    if (view?.measureInWindow) view.measureInWindow(measured);
    else measured();
  });
}

function notePress(event: Event): void {
  const selection = document.getSelection();
  pressedOnSelectedText =
    event instanceof MouseEvent &&
    selection?.type === 'Range' &&
    [...selection.getRangeAt(0).getClientRects()].some(
      ({ left, right, top, bottom }) =>
        event.clientX >= left && event.clientX <= right && event.clientY >= top && event.clientY <= bottom,
    );
}
