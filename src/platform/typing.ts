/** Calls back whenever the user types into any text field. Only browsers say into which. */
export function watchTyping(listener: (field?: Element) => void): void {
  if (typeof document === 'undefined') return;
  const onInput = (event: Event) => {
    // Sliders and boxes to tick send events without text.
    if (event instanceof InputEvent) listener(event.target instanceof Element ? event.target : undefined);
  };
  document.addEventListener('input', onInput, { capture: true, passive: true });
}
