import { useEffect, useRef, useState } from 'react';
import { beginResizeCursorLock, endResizeCursorLock } from './resizeCursorLock';

/** The state at the start of a drag, and what to do with the resulting width. */
type EdgeDrag = {
  pointerX: number;
  width: number;
  /** The side of the column on which the edge lies. */
  side: 'left' | 'right';
  onDone: (width: number) => void;
};

/**
 * Returns the width of a column while its edge is dragged, otherwise null. It works only in browsers and the
 * desktop host.
 */
export function useShellResize() {
  const [width, setWidth] = useState<number | null>(null);
  const running = useRef<AbortController>(null);
  useEffect(() => () => running.current?.abort(), []);

  const start = (drag: EdgeDrag) => {
    running.current?.abort();
    const listening = new AbortController();
    const { signal } = listening;
    running.current = listening;
    const widthAt = ({ clientX }: PointerEvent) =>
      drag.width + (drag.side === 'right' ? clientX - drag.pointerX : drag.pointerX - clientX);
    const finish = (event: PointerEvent) => {
      if (event.clientX !== drag.pointerX) drag.onDone(widthAt(event));
      listening.abort();
    };

    beginResizeCursorLock();
    setWidth(drag.width);
    signal.addEventListener('abort', () => {
      endResizeCursorLock();
      setWidth(null);
    });
    window.addEventListener('pointermove', (event) => setWidth(widthAt(event)), { signal });
    window.addEventListener('pointerup', finish, { signal });
    window.addEventListener('pointercancel', () => listening.abort(), { signal });
  };

  return { width, start };
}
