/** Opens a context menu on a secondary click, and finds the point for one. Phones have no such click: they long-press. */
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

/** Noted before the press takes effect: on a Mac the secondary click itself selects the word under it. */
let pressedOnSelectedText = false;

if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  document.addEventListener('pointerdown', notePress, listen);
  document.addEventListener('keydown', notePress, listen);
}

/** Gives the handler for a view's `onContextMenu`. Without entries, and on selected text, the browser's own menu shows. */
export function useContextMenuTrigger(
  build: () => readonly ContextMenuEntry[] | null,
  { width, opensByTouch = false }: { width?: number; opensByTouch?: boolean } = {},
): (event: SecondaryClick) => void {
  // Rows of long lists take it as a property.
  return useCallback(
    (event) => {
      const { pageX = 0, pageY = 0, pointerType } = event.nativeEvent;
      // A browser makes this event of a long touch too, for which most views have a handler of their own.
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

/** A press by the keyboard has no position. */
export function measureEventOrAnchorPoint(
  event: PositionedEvent | undefined,
  anchor: AnchorRef,
  onPoint: (point: ContextMenuPoint) => void,
): void {
  const { pageX: x, pageY: y } = event?.nativeEvent ?? {};
  if (x && y) onPoint({ x, y });
  else void measureAnchorPoint(anchor).then(onPoint);
}

/** Under the view's start. */
export async function measureAnchorPoint(view: AnchorRef): Promise<ContextMenuPoint> {
  const anchor = await measureAnchorRect(view);
  return { x: anchor.x, y: anchor.y + anchor.height, anchor };
}

/** All zeros for a view that can't be measured. */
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
