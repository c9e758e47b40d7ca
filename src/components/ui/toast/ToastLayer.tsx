/** Lies over everything, dialogs included, and touches nothing but the toast in it. */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { layerHost } from '../layer/layerHost';
import { bringIn, letChildrenMoveOut } from '../layer/layerMotion';
import type { Toast } from './toastPresenter';

export type ToastLayerProps = { toast: Toast | null; children: ReactNode };

export function ToastLayer({ toast, children }: ToastLayerProps) {
  return createPortal(<Announcer toast={toast}>{children}</Announcer>, layerHost());
}

/** Always there: screen readers tell what comes into a region they know. */
function Announcer({ toast, children }: ToastLayerProps) {
  const element = useRef<HTMLDivElement>(null);
  const id = toast?.id;

  useLayoutEffect(() => {
    if (element.current) letChildrenMoveOut(element.current);
  }, []);
  useLayoutEffect(() => {
    const shown = element.current?.lastElementChild;
    if (id !== undefined && shown instanceof HTMLElement) bringIn(shown);
  }, [id]);

  return (
    <div
      ref={element}
      role="status"
      // Whoever presses a notice goes on where they were.
      onMouseDown={(event) => event.preventDefault()}
      style={{ position: 'fixed', inset: 0, zIndex: 1, pointerEvents: 'none' }}
    >
      {children}
    </div>
  );
}
