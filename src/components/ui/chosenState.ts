/** Tells screen readers that a button is chosen. Browsers allow `aria-selected` on tabs and options only; phones don't know `aria-pressed`. */
export function chosenState(chosen: boolean | undefined) {
  return { 'aria-pressed': chosen, accessibilityState: { selected: chosen } };
}
