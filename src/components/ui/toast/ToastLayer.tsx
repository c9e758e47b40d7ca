/** Lies above everything, including dialogs, and lets all touches through except those on the toast. */
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { lastInputModality } from '@/hooks/useFocusVisible';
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
  useFocusBack(element, id);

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

/** A toast that disappears while one of its buttons has the focus returns it to the control that had it before. */
function useFocusBack(layer: RefObject<HTMLElement | null>, toastId: number | undefined): void {
  const focus = useRef<{ isInToast: boolean; before: HTMLElement | null }>({
    isInToast: false,
    before: null,
  });
  useEffect(() => {
    const follow = ({ target }: FocusEvent) => {
      if (!(target instanceof HTMLElement)) return;
      const isInToast = !!layer.current?.contains(target);
      focus.current = { isInToast, before: isInToast ? focus.current.before : target };
    };
    document.addEventListener('focusin', follow);
    return () => document.removeEventListener('focusin', follow);
  }, [layer]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focus is lost with the toast that had it
  useLayoutEffect(() => {
    const { isInToast, before } = focus.current;
    // The toast is still moving out, but its buttons take no more keys.
    if (isInToast && lastInputModality() === 'keyboard') before?.focus({ preventScroll: true });
  }, [toastId]);
}
