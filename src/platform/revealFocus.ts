import type { ScrollView } from 'react-native';

/** Scrolls to what has the keyboard's focus, if it is inside and out of sight. */
export function revealFocus(scroll: ScrollView): void {
  const frame: unknown = scroll.getScrollableNode();
  const { activeElement } = document;
  if (frame instanceof Element && frame !== activeElement && frame.contains(activeElement)) {
    activeElement?.scrollIntoView({ block: 'nearest' });
  }
}
