/** The scroll views of phones do so by themselves. */
export function revealFocus(): void {}
