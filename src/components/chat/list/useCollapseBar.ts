/** Decides whether the bar that collapses a tool group shows: once the group's own header is out of sight. */
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { shouldShowToolGroupCollapseButton } from '../chatRows';

type Rect = { top: number; bottom: number };

/** @param coveredTop how much of the list area's top lies under the page's header */
export function useCollapseBar(
  area: RefObject<View | null>,
  groupId: string | undefined,
  coveredTop: number,
) {
  const [headers] = useState(() => new Map<string, View>());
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
      const [viewport, header] = await Promise.all([rectOf(area.current), rectOf(headers.get(groupId))]);
      if (own !== generation) return;
      const shows =
        viewport && header && shouldShowToolGroupCollapseButton(header, { top: viewport.top + coveredTop });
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
  }, [area, headers, groupId, coveredTop]);

  return {
    isShown: groupId !== undefined && shownFor === groupId,
    /** The views of the groups' headers by group id, for the rows to fill. */
    headers,
    listMoved: () => checkSoon.current?.(),
  };
}

function rectOf(view: View | null | undefined): Promise<Rect | null> {
  return new Promise((resolve) => {
    if (view) view.measureInWindow((_left, top, _width, height) => resolve({ top, bottom: top + height }));
    else resolve(null);
  });
}
