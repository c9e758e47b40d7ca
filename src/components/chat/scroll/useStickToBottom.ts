import { useEffect, useState } from 'react';
import { StickToBottom, type StickToBottomPorts } from './stickToBottom';

const BROWSER: StickToBottomPorts<HTMLElement> = {
  now: () => performance.now(),
  nextFrame: (run) => {
    const frame = requestAnimationFrame(run);
    return () => cancelAnimationFrame(frame);
  },
  watch: (element, { scrolled, resized, changed, pressed }) => {
    const sizes = new ResizeObserver(resized);
    sizes.observe(element);
    if (element.firstElementChild) sizes.observe(element.firstElementChild);
    const changes = new MutationObserver(changed);
    changes.observe(element, { childList: true, characterData: true, subtree: true });
    const listening = new AbortController();
    const { signal } = listening;
    const listen = { capture: true, signal };
    element.addEventListener('scroll', scrolled, { passive: true, signal });
    // Other buttons open menus, which can swallow the release.
    element.addEventListener('pointerdown', ({ button }) => pressed(button === 0), listen);
    // If a release gets lost all the same, the next move tells.
    for (const type of ['pointerup', 'pointercancel', 'pointermove'] as const) {
      window.addEventListener(type, ({ buttons }) => buttons === 0 && pressed(false), listen);
    }
    return () => {
      sizes.disconnect();
      changes.disconnect();
      listening.abort();
    };
  },
};

/** Follows the end of a document's scrolling element while the caller is mounted. Phones have `followEngine`. */
export function useStickToBottom(startsFollowing: boolean): StickToBottom<HTMLElement> {
  const [stick] = useState(() => new StickToBottom(BROWSER, startsFollowing));
  useEffect(() => () => stick.attach(null), [stick]);
  return stick;
}
