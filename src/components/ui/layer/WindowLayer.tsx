/** A layer over the whole window, for dialogs, sheets and popovers. */
import {
  type MouseEvent,
  type ReactNode,
  type SyntheticEvent,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { createPortal } from 'react-dom';
import { useWindowValue } from '@/hooks/useWindowValue';
import { holdFocus } from './layerFocus';
import { layerHost } from './layerHost';
import { bringIn } from './layerMotion';

export type WindowLayerProps = {
  visible: boolean;
  /** Escape, the back key of a phone, or a browser's Back and Forward. */
  onRequestClose: () => void;
  /** How phones bring it in and out. In browsers its parts move by themselves (see `movingPart`). */
  animation?: 'none' | 'fade' | 'slide';
  /** On iPhones a dialog that is open keeps others from being shown. This one lies over it all the same. */
  aboveDialogs?: boolean;
  /** The elements inside whose texts name and describe the layer to screen readers. */
  titleId?: string;
  descriptionId?: string;
  /** Which control inside has the keyboard's focus at first, counted from 0; without it the layer itself. */
  initialFocus?: number;
  children: ReactNode;
};

const OVER_THE_PAGE = {
  position: 'fixed',
  top: 0,
  right: 0,
  left: 0,
  display: 'flex',
  flexDirection: 'column',
  outline: 'none',
} as const;

export function WindowLayer({ visible, ...rest }: WindowLayerProps) {
  return visible ? createPortal(<OpenLayer {...rest} />, layerHost()) : null;
}

function OpenLayer({
  onRequestClose,
  titleId,
  descriptionId,
  initialFocus,
  children,
}: Omit<WindowLayerProps, 'visible'>) {
  const element = useRef<HTMLDivElement>(null);
  // What soft keyboards leave of it: they lie over the page.
  const height = useWindowValue((window) => window.height);
  const requestClose = useEffectEvent(onRequestClose);
  const hold = useEffectEvent((layer: HTMLElement) =>
    holdFocus(layer, { initialFocus, requestClose: () => requestClose() }),
  );

  useLayoutEffect(() => {
    const layer = element.current;
    if (!layer) return;
    bringIn(layer);
    return hold(layer);
  }, []);

  return (
    <div
      ref={element}
      role="dialog"
      aria-modal
      aria-labelledby={titleId}
      aria-describedby={descriptionId}
      tabIndex={-1}
      onClick={keepInside}
      onKeyDown={keepInside}
      onMouseDown={keepFocus}
      style={{ ...OVER_THE_PAGE, height }}
    >
      {children}
    </div>
  );
}

/** To React the layer lies within the control that opened it, which would take its clicks for its own. */
function keepInside(event: SyntheticEvent): void {
  event.stopPropagation();
}

/** A press on the backdrop leaves the focus with the control that Enter would press. */
function keepFocus(event: MouseEvent): void {
  const { target, currentTarget } = event;
  const isBackdrop =
    target !== currentTarget && target instanceof Element && target.matches('[tabindex="-1"]');
  if (isBackdrop) event.preventDefault();
}
