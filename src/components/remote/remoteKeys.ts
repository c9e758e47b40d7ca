/** The keys of the controlled computer: their names, and the translation from the keyboard of this device. */

const MODIFIERS = 'cmd command meta super ctrl control alt option shift';
const EDITING =
  'enter return tab escape esc backspace delete space up down left right home end pageup pagedown';
const FUNCTION_KEYS = Array.from({ length: 12 }, (_, index) => `f${index + 1}`);
const KEY_NAMES = new Set([...`${MODIFIERS} ${EDITING}`.split(' '), ...FUNCTION_KEYS]);

/** The names of keys in browsers and on the computer. */
const NAMED_KEYS = new Map([
  ['Enter', 'enter'],
  ['Tab', 'tab'],
  ['Escape', 'escape'],
  ['Backspace', 'backspace'],
  ['Delete', 'delete'],
  ['ArrowUp', 'up'],
  ['ArrowDown', 'down'],
  ['ArrowLeft', 'left'],
  ['ArrowRight', 'right'],
  ['Home', 'home'],
  ['End', 'end'],
  ['PageUp', 'pageup'],
  ['PageDown', 'pagedown'],
  [' ', 'space'],
  ...FUNCTION_KEYS.map((name) => [name.toUpperCase(), name] as const),
]);

export type RemoteKeyEvent = {
  key: string;
  metaKey: boolean;
  ctrlKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
};

export const isSingleCharacter = (text: string): boolean => [...text].length === 1;

export function keyAllowed(name: string): boolean {
  if (KEY_NAMES.has(name.toLowerCase())) return true;
  const code = name.codePointAt(0) ?? 0;
  return isSingleCharacter(name) && code > 0x1f && code !== 0x7f;
}

/** The keys that copy ("c") or paste ("v") on a computer of this platform. */
export function clipboardChord(platform: string | null | undefined, key: string): string[] {
  return [/^(darwin|macos)/i.test(platform ?? '') ? 'cmd' : 'ctrl', key];
}

/** The keys to press together, modifiers first. Null for a plain character, which is sent as text. */
export function keyEventToChord({
  key,
  metaKey,
  ctrlKey,
  altKey,
  shiftKey,
}: RemoteKeyEvent): string[] | null {
  const named = NAMED_KEYS.get(key);
  const main = named ?? (isSingleCharacter(key) ? key.toLowerCase() : null);
  const modifiers = [metaKey && 'cmd', ctrlKey && 'ctrl', altKey && 'alt'].filter((name) => name !== false);
  if (!main || (!named && modifiers.length === 0)) return null;
  return [...modifiers, ...(shiftKey ? ['shift'] : []), main];
}

/** Recognises the shortcuts for copying and pasting on this device. */
export function clipboardShortcut(
  { key, metaKey, ctrlKey, altKey, shiftKey }: RemoteKeyEvent,
  isMac: boolean,
): 'copy' | 'paste' | null {
  const hasCommandKey = isMac ? metaKey && !ctrlKey : ctrlKey && !metaKey;
  if (!hasCommandKey || altKey || shiftKey) return null;
  const letter = key.toLowerCase();
  return letter === 'c' ? 'copy' : letter === 'v' ? 'paste' : null;
}

/** Also true for iPads and iPhones, whose external keyboards have the keys of a Mac. */
export function viewerIsMac(): boolean {
  if (typeof navigator === 'undefined') return false;
  const { platform = '', userAgent = '' }: Partial<Navigator> = navigator;
  return /mac/i.test(platform) || /mac os x/i.test(userAgent);
}
