import { useEffect, useLayoutEffect, useState } from 'react';
import {
  ALL_ROWS,
  CHAT_LIST_WEB_GROW_CHUNK,
  grownRenderCount,
  resolveRenderCount,
  sliceRenderTail,
} from '../scroll/renderWindow';
import type { ChatRow } from './chatRows';

/** More than one, so that the list's header does not show above rows that are still missing. */
const FIRST_PICTURE_VIEWPORTS = 1.25;

type RenderWindow = { rows: readonly ChatRow[]; count: number };

/**
 * Counts how many of the newest rows a document's list renders: what fills the screen at once, then a few more each
 * frame. A list that opens at a row renders all from shortly before it at once.
 */
export function useRenderCount(
  element: HTMLElement | null,
  rows: readonly ChatRow[],
  startRowId: string | undefined,
) {
  const [drawn, setDrawn] = useState<RenderWindow>(() => {
    const start = rows.findIndex(({ id }) => id === startRowId);
    const fromStart = start < 0 ? [] : rows.slice(Math.max(0, start - CHAT_LIST_WEB_GROW_CHUNK));
    return { rows, count: resolveRenderCount(rows, fromStart) };
  });
  if (drawn.rows !== rows)
    setDrawn({ rows, count: resolveRenderCount(rows, sliceRenderTail(drawn.rows, drawn.count)) });

  useLayoutEffect(() => {
    if (drawn.count === ALL_ROWS || !element) return;
    if (element.scrollHeight < FIRST_PICTURE_VIEWPORTS * element.clientHeight) setDrawn(grown);
  }, [element, drawn]);

  useEffect(() => {
    if (drawn.count === ALL_ROWS) return;
    const frame = requestAnimationFrame(() => setDrawn(grown));
    return () => cancelAnimationFrame(frame);
  }, [drawn]);

  return {
    renderCount: drawn.count,
    renderAll: () => setDrawn((current) => ({ ...current, count: ALL_ROWS })),
  };
}

function grown({ rows, count }: RenderWindow): RenderWindow {
  return { rows, count: grownRenderCount(count, rows.length) };
}
