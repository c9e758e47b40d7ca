/** Decides whether the bar that collapses a tool group shows: while its steps are in sight and its header isn't. */
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { shouldShowToolGroupCollapseButton } from './chatRows';

type Rect = { top: number; bottom: number };

/** The views of tool groups by group id, which the rows fill in. */
export type GroupViews = { headers: Map<string, View>; rows: Map<string, View> };

/** @param coveredTop how much of the list area's top lies under the page's header */
export function useCollapseBar(
  area: RefObject<View | null>,
  groupId: string | undefined,
  coveredTop: number,
) {
  const [views] = useState((): GroupViews => ({ headers: new Map(), rows: new Map() }));
  const [shownFor, setShownFor] = useState<string>();
  const checkSoon = useRef<(() => void) | null>(null);

  useEffect(() => {
    if (groupId === undefined) return;
    let frame: number | null = null;
    let generation = 0;
    const check = async () => {
      frame = null;
      generation += 1;
      const own = generation;
      const [viewport, header, row] = await Promise.all([
        rectOf(area.current),
        rectOf(views.headers.get(groupId)),
        rectOf(views.rows.get(groupId)),
      ]);
      if (own !== generation) return;
      const top = (viewport?.top ?? 0) + coveredTop;
      const shows =
        viewport && header && row && row.bottom > top && shouldShowToolGroupCollapseButton(header, { top });
      setShownFor(shows ? groupId : undefined);
    };
    checkSoon.current = () => {
      if (frame === null) frame = requestAnimationFrame(check);
    };
    checkSoon.current();
    return () => {
      generation += 1;
      if (frame !== null) cancelAnimationFrame(frame);
      checkSoon.current = null;
      setShownFor(undefined);
    };
  }, [area, views, groupId, coveredTop]);

  return {
    isShown: groupId !== undefined && shownFor === groupId,
    views,
    listMoved: () => checkSoon.current?.(),
  };
}

function rectOf(view: View | null | undefined): Promise<Rect | null> {
  return new Promise((resolve) => {
    if (view) view.measureInWindow((_left, top, _width, height) => resolve({ top, bottom: top + height }));
    else resolve(null);
  });
}
