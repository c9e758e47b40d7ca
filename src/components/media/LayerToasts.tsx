/** In browsers notices lie over every layer. A phone's dialog has a window of its own, which hides them: it draws them too. */
export function LayerToasts() {
  return null;
}
