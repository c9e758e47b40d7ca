/** Cues that the hand feels. Browsers and desktop computers give none. */
export function hapticsError(): void {}

export function hapticsLight(): void {}
