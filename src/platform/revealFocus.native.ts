/** Phones bring a text field into view by themselves: Android as the scroll view shrinks, iOS as the field is used. */
export function revealFocus(): void {}
