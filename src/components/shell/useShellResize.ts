import { useEffect, useRef, useState } from 'react';
import { beginResizeCursorLock, endResizeCursorLock } from './resizeCursorLock';

/** How a drag began, and what becomes of its width. */
type EdgeDrag = {
  pointerX: number;
  width: number;
  /** The side of the column at which the edge is. */
  side: 'left' | 'right';
  onDone: (width: number) => void;
};

/** The width of a column while the pointer drags its edge, else null. Only for browsers and the desktop host. */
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
