/** Marks that only order the text around them, and characters that are never drawn though an agent reads them. */
const HIDDEN = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069\u{e0000}-\u{e0fff}]/gu;

/**
 * Makes hidden characters visible in a text that the user approves, which could otherwise differ from what is on
 * screen.
 */
export function revealHidden(text: string): string {
  return text.replace(HIDDEN, '\ufffd');
}
