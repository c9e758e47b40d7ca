/** Phones join the lines of a text that is pasted into a single-line field, and offer no way around it. */
export const toFieldText = (text: string) => text;
export const fromFieldText = (text: string) => text;

export function usePastedLines(): void {}
