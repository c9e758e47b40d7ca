/** The size of the whole window, with the part that a soft keyboard takes. */
import { Dimensions } from 'react-native';
import { isDesktopWeb } from './desktopWeb';

type Size = { width: number; height: number };

/** A smaller difference comes from the browser's own bars. */
const KEYBOARD_MIN_HEIGHT = 100;
/** The keyboard also opens for a field inside a frame. */
const TEXT_FIELDS = 'input, textarea, [contenteditable], iframe';

let full: Size = { width: 0, height: 0 };
let page = full;
let keyboardCoversPage = false;
/** Replaced by another object at each change of the window. */
let measured: object | undefined;

export function fullWindowSize(): Size {
  const visible = Dimensions.get('window');
  // Measuring makes the browser lay out the page, and many views ask at each render.
  if (visible !== measured) measure();
  measured = visible;
  return full;
}

function measure(): void {
  const { clientWidth: width, clientHeight: height } = document.documentElement;
  if (width !== page.width || height !== page.height) {
    const before = page;
    page = { width, height };
    const isWindowItself = isDesktopWeb() || keyboardCoversPage;
    full = isWindowItself ? page : withoutKeyboard({ full, before, page, isTyping: isTyping() });
  }
  // Where the keyboard lies over the page, it never changes the page's size.
  keyboardCoversPage ||= coveredHeight() > 0;
}

/** The height of a soft keyboard that lies over the page. */
export function coveredHeight(): number {
  const visible = window.visualViewport;
  if (isDesktopWeb() || !visible) return 0;
  // The visual viewport also becomes smaller when the user zooms in with two fingers.
  const covered = document.documentElement.clientHeight - Math.round(visible.height * visible.scale);
  return covered >= KEYBOARD_MIN_HEIGHT ? covered : 0;
}

/** Whether a soft keyboard has made the page lower, instead of lying over it. */
export function isPageLowered(): boolean {
  return fullWindowSize().height - page.height >= KEYBOARD_MIN_HEIGHT;
}

/** In some browsers the keyboard makes the page lower instead. Returns the window's size after such a change. */
export function withoutKeyboard({
  full,
  before,
  page,
  isTyping,
}: {
  full: Size;
  /** The page's size before the change, and now. */
  before: Size;
  page: Size;
  isTyping: boolean;
}): Size {
  const isLower = page.width === full.width && page.height < full.height;
  // The keyboard leaves in steps, and only after the field has lost the focus.
  const isLeaving = before.height < full.height && page.height > before.height;
  return isLower && (isTyping || isLeaving) ? full : page;
}

/** Whether the focus is in something that opens a soft keyboard. */
export function isTyping(): boolean {
  return document.activeElement?.matches(TEXT_FIELDS) ?? false;
}
