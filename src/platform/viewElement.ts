import { Platform } from 'react-native';

/** In browsers a view is its element. A phone's views pass for an `HTMLElement` too, and have none of its methods. */
export function viewElement(view: unknown): HTMLElement | null {
  return Platform.OS === 'web' && view instanceof HTMLElement ? view : null;
}
