/**
 * In browsers, toasts appear on top of every layer, so this draws nothing. On phones, a dialog has its own window,
 * which hides them, and must draw them itself.
 */
export function LayerToasts() {
  return null;
}
