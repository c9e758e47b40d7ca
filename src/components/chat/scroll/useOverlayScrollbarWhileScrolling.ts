/** A thin scrollbar that shows only while the reader scrolls, for an element of the document. */
import { useLayoutEffect } from 'react';

const AT_REST = 'norvo-overlay-scrollbar';
const ACTIVE = `${AT_REST}--active`;
const LINGER_MS = 800;

/** Firefox is told by a property of its own, since it claims to support `::-webkit-scrollbar` too. */
const RULES = `
.${AT_REST}::-webkit-scrollbar { width: 8px; height: 8px; background: transparent; }
.${AT_REST}::-webkit-scrollbar-thumb { border-radius: 4px; background: transparent; }
.${ACTIVE}::-webkit-scrollbar-thumb, .${AT_REST}::-webkit-scrollbar-thumb:hover { background: rgba(128, 128, 128, 0.45); }
@supports (-moz-appearance: none) {
  .${AT_REST} { scrollbar-width: thin; scrollbar-color: transparent transparent; }
  .${ACTIVE} { scrollbar-color: rgba(128, 128, 128, 0.45) transparent; }
}`;

/** @param isFollowing while the list follows its end, it is not the reader who scrolls */
export function useOverlayScrollbarWhileScrolling(
  element: HTMLElement | null,
  enabled: boolean,
  isFollowing: () => boolean,
): void {
  useLayoutEffect(() => {
    if (!element || !enabled) return;
    installRules();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const show = () => {
      if (isFollowing()) return;
      element.classList.add(ACTIVE);
      clearTimeout(timer);
      timer = setTimeout(() => element.classList.remove(ACTIVE), LINGER_MS);
    };
    element.classList.add(AT_REST);
    element.addEventListener('scroll', show, { passive: true });
    return () => {
      clearTimeout(timer);
      element.removeEventListener('scroll', show);
      element.classList.remove(AT_REST, ACTIVE);
    };
  }, [element, enabled, isFollowing]);
}

function installRules(): void {
  if (document.getElementById(AT_REST)) return;
  document.head.append(Object.assign(document.createElement('style'), { id: AT_REST, textContent: RULES }));
}
