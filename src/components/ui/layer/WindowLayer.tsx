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
import { useAnnouncedChange } from '@/hooks/useAnnouncedChange';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { useWindowValue } from '@/hooks/useWindowValue';
import { useRegisterOverlay } from '../sheet/overlayStore';
import { holdFocus } from './layerFocus';
import { layerHost } from './layerHost';
import { bringIn } from './layerMotion';

export type WindowLayerProps = {
  visible: boolean;
  /** Called for Escape, a phone's back button, and a browser's Back and Forward. */
  onRequestClose: () => void;
  /** How phones show and hide the layer. In browsers, its parts animate by themselves (see `movingPart`). */
  animation?: 'none' | 'fade' | 'slide';
  /** Names the layer to screen readers, which also read it out when it changes. */
  label?: string;
  /** Ids of the elements whose texts name and describe the layer to screen readers. */
  titleId?: string;
  descriptionId?: string;
  /** Index of the control that gets the focus at first. Without it, the layer itself does. */
  initialFocus?: number;
  /** The user has typed into the layer, so that only Escape and its own buttons close it. */
  hasWords?: boolean;
  children: ReactNode;
};

const stay = () => {};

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
  label,
  titleId,
  descriptionId,
  initialFocus,
  hasWords = false,
  children,
}: Omit<WindowLayerProps, 'visible'>) {
  const element = useRef<HTMLDivElement>(null);
  // Soft keyboards cover the page, so the layer is only as high as the part that remains visible.
  const height = useWindowValue((window) => window.height);
  const requestClose = useEffectEvent(onRequestClose);
  const hold = useEffectEvent((layer: HTMLElement) =>
    holdFocus(layer, { initialFocus, requestClose: () => requestClose() }),
  );

  useLayoutEffect(() => {
    const layer = element.current;
    if (!layer) return;
    if (!layer.ariaLabel) nameLayer(layer);
    bringIn(layer);
    return hold(layer);
  }, []);
  useLayoutEffect(ignoreLiftedFinger, []);
  useCloseOnBack(hasWords ? stay : null);
  useRegisterOverlay(true);
  useAnnouncedChange(label);

  return (
    <div
      ref={element}
      role="dialog"
      aria-modal
      aria-label={label}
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

/**
 * Screen readers use this name if there is no `label`, and no element with the id `titleId`: the layer's own heading, or
 * what the control that opened the layer is called.
 */
function nameLayer(layer: HTMLElement): void {
  const opener = layer.contains(document.activeElement) ? null : document.activeElement;
  const name =
    layer.querySelector('h1, h2')?.textContent ||
    opener?.getAttribute('aria-label') ||
    (opener?.matches('button, [role]') && opener.textContent);
  if (name) layer.ariaLabel = name;
}

/** In React's tree the layer lies within the control that opened it, which would otherwise get its clicks. */
function keepInside(event: SyntheticEvent): void {
  event.stopPropagation();
}

/** A press on the backdrop must not take the focus from the control that Enter would press. */
function keepFocus(event: MouseEvent): void {
  const { target, currentTarget } = event;
  const isBackdrop =
    target !== currentTarget && target instanceof Element && target.matches('[tabindex="-1"]');
  if (isBackdrop) event.preventDefault();
}

/**
 * A long press may have opened the layer. Once the finger is lifted, a browser can take that for a click on what lies
 * under it by then: a button of a dialog, or the backdrop of a menu.
 */
function ignoreLiftedFinger(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const preventClick = (event: Event) => event.preventDefault();
  document.addEventListener('touchend', preventClick, { signal, capture: true, passive: false });
  // A new touch shows that the finger has been lifted, or that there was none.
  document.addEventListener('touchstart', () => listening.abort(), { signal, capture: true, passive: true });
  return () => listening.abort();
}
