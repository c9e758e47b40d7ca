import { useEffect, useState } from 'react';
import { StickToBottom, type StickToBottomPorts } from './stickToBottom';

const BROWSER: StickToBottomPorts<HTMLElement> = {
  now: () => performance.now(),
  nextFrame: (run) => {
    const frame = requestAnimationFrame(run);
    return () => cancelAnimationFrame(frame);
  },
  watch: (element, { scrolled, resized, changed }) => {
    const sizes = new ResizeObserver(resized);
    sizes.observe(element);
    if (element.firstElementChild) sizes.observe(element.firstElementChild);
    const changes = new MutationObserver(changed);
    changes.observe(element, { childList: true, characterData: true, subtree: true });
    element.addEventListener('scroll', scrolled, { passive: true });
    return () => {
      sizes.disconnect();
      changes.disconnect();
      element.removeEventListener('scroll', scrolled);
    };
  },
};

/** Follows the end of a document's scrolling element while the caller is mounted. Phones have `followEngine`. */
export function useStickToBottom(startsFollowing: boolean): StickToBottom<HTMLElement> {
  const [stick] = useState(() => new StickToBottom(BROWSER, startsFollowing));
  useEffect(() => () => stick.attach(null), [stick]);
  return stick;
}
