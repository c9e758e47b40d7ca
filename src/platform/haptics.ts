/** Haptic feedback. Browsers and desktop computers give none. */
export function hapticsError(): void {}

export function hapticsLight(): void {}
