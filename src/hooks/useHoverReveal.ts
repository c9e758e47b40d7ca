/** Hover of a row or control that shows more under the pointer. Touch screens have no hover and show it always. */
import { useEffect, useState } from 'react';
import { canHover } from '@/platform/canHover';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { createHoverController, HOVER_HIDE_DELAY_MS } from '@/utils/hoverReveal';

/** The part of a pointer event that names the hovered element and the kind of pointer. */
type PointerTarget = { currentTarget?: unknown; pointerType?: string };

type HoverProps = {
  onPointerEnter?: (event: PointerTarget) => void;
  onPointerMove?: (event: PointerTarget) => void;
  onPointerLeave?: () => void;
};

const canReveal = isDesktopWeb() && canHover;

export function useHoverReveal({ hideDelayMs = HOVER_HIDE_DELAY_MS }: { hideDelayMs?: number } = {}) {
  const [hovered, setHovered] = useState(false);
  const [hover] = useState(() => createHover(hideDelayMs, setHovered));

  useEffect(() => () => hover.dispose(), [hover]);
  useEffect(() => (hovered ? hover.followPointer() : undefined), [hover, hovered]);

  const { show, hide, move, reset, hoverProps } = hover;
  return { hovered, show, hide, move, reset, hoverProps, alwaysReveal: !canReveal };
}

function createHover(hideDelayMs: number, onHoveredChange: (hovered: boolean) => void) {
  const { dispatch, dispose } = createHoverController({
    hideDelayMs,
    onHoveredChange,
    setTimer: setTimeout,
    clearTimer: clearTimeout,
  });
  let element: Node | null = null;
  const remember = ({ currentTarget }: PointerTarget = {}) => {
    if (typeof Node !== 'undefined' && currentTarget instanceof Node) element = currentTarget;
  };

  const show = (event?: PointerTarget) => {
    remember(event);
    dispatch({ type: 'enter' });
  };
  const move = (event?: PointerTarget) => {
    remember(event);
    dispatch({ type: 'moveInside' });
  };
  const hide = () => dispatch({ type: 'leave' });
  const reset = () => dispatch({ type: 'reset' });
  // A finger would press what it has just revealed, on the screen of a laptop too.
  const unlessByFinger = (react: (event: PointerTarget) => void) => (event: PointerTarget) => {
    if (event.pointerType !== 'touch') react(event);
  };
  const hoverProps: HoverProps = canReveal
    ? { onPointerEnter: unlessByFinger(show), onPointerMove: unlessByFinger(move), onPointerLeave: hide }
    : {};

  return {
    show,
    move,
    hide,
    reset,
    hoverProps,
    dispose,
    /** Follows the pointer itself, since an element that moves away or is covered gets no leave event. */
    followPointer() {
      if (typeof document === 'undefined') return () => {};
      const follow = ({ target }: Event) => {
        const isInside = target instanceof Node && !!element?.contains(target);
        dispatch({ type: isInside ? 'moveInside' : 'moveOutside' });
      };
      document.addEventListener('pointermove', follow, { capture: true });
      return () => document.removeEventListener('pointermove', follow, { capture: true });
    },
  };
}
