/**
 * Marks a button as chosen for screen readers. Browsers allow `aria-selected` only on tabs and options, and
 * phones don't know `aria-pressed`.
 */
export function chosenState(chosen: boolean | undefined) {
  return { 'aria-pressed': chosen, accessibilityState: { selected: chosen } };
}
