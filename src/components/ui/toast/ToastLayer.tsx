/** Lies above everything, including dialogs, and lets all touches through except those on the toast. */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { layerHost } from '../layer/layerHost';
import { bringIn, letChildrenMoveOut } from '../layer/layerMotion';
import type { Toast } from './toastPresenter';

export type ToastLayerProps = { toast: Toast | null; children: ReactNode };

export function ToastLayer({ toast, children }: ToastLayerProps) {
  return createPortal(<Announcer toast={toast}>{children}</Announcer>, layerHost());
}

/** This region is always mounted, because screen readers announce only what is added to a region that they know. */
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
      // Pressing a toast must not take the focus from the page.
      onMouseDown={(event) => event.preventDefault()}
      style={{ position: 'fixed', inset: 0, zIndex: 1, pointerEvents: 'none' }}
    >
      {children}
    </div>
  );
}
