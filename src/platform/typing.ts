/** Calls back whenever the user types into any text field. */
export function watchTyping(listener: () => void): void {
  if (typeof document === 'undefined') return;
  const onInput = (event: Event) => {
    // Sliders and boxes to tick send events without text.
    if (event instanceof InputEvent) listener();
  };
  document.addEventListener('input', onInput, { capture: true, passive: true });
}
