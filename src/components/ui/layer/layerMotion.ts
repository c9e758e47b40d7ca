/** Animates the parts of layers as they open and close, in browsers. */
import { prefersReducedMotion } from '@/platform/prefersReducedMotion';
import type { PartMotion } from './movingPart';

/** How a part looks before it comes in and after it has gone. */
const AWAY: Record<PartMotion, Keyframe> = {
  fade: { opacity: 0 },
  grow: { opacity: 0, transform: 'scale(0.97)' },
  slideUp: { transform: 'translateY(100%)' },
  dropIn: { opacity: 0, transform: 'translateY(-12px)' },
  riseIn: { opacity: 0, transform: 'translateY(12px)' },
};

const COMING = { duration: 200, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' };
const GOING = { duration: 130, easing: 'ease-in', fill: 'forwards' } as const;

export function bringIn(element: HTMLElement): void {
  for (const [part, away] of movingParts(element)) part.animate([away, {}], COMING);
}

/**
 * React removes elements at once. This keeps the children of `parent` until their parts have animated out,
 * and makes them inert meanwhile.
 */
export function letChildrenMoveOut(parent: HTMLElement): void {
  const remove = parent.removeChild.bind(parent);
  parent.removeChild = (child) => {
    if (child instanceof HTMLElement) void moveOut(child).then(() => remove(child));
    else remove(child);
    return child;
  };
}

async function moveOut(element: HTMLElement): Promise<void> {
  element.inert = true;
  const movements = movingParts(element).map(([part, away]) => part.animate([{}, away], GOING).finished);
  // The element must go even if the browser cancels an animation.
  await Promise.allSettled(movements);
}

function movingParts(element: HTMLElement): [HTMLElement, Keyframe][] {
  if (prefersReducedMotion()) return [];
  return [element, ...element.querySelectorAll<HTMLElement>('[data-motion]')].flatMap((part) => {
    const { motion } = part.dataset;
    return isPartMotion(motion) ? [[part, AWAY[motion]]] : [];
  });
}

function isPartMotion(motion: string | undefined): motion is PartMotion {
  return motion !== undefined && Object.hasOwn(AWAY, motion);
}
