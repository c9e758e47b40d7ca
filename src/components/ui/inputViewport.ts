/** The height limit of a multi-line input, and the keys that it reports. */

const INPUT_KEYS = {
  Enter: 'Enter',
  Escape: 'Escape',
  ArrowUp: 'ArrowUp',
  ArrowDown: 'ArrowDown',
  ArrowLeft: 'ArrowLeft',
  ArrowRight: 'ArrowRight',
  Tab: 'Tab',
  // Older browsers use these names.
  Up: 'ArrowUp',
  Down: 'ArrowDown',
  Left: 'ArrowLeft',
  Right: 'ArrowRight',
} as const;

export type InputKeyEvent = {
  key: (typeof INPUT_KEYS)[keyof typeof INPUT_KEYS];
  shiftKey: boolean;
  metaKey: boolean;
  ctrlKey: boolean;
};

type PlatformKey = { key: string; shiftKey?: boolean; metaKey?: boolean; ctrlKey?: boolean };

/** Rounds a height limit down to whole lines, and up to at least one. */
export function inputViewport(
  maxHeight: number,
  lineHeight: number,
  fontScale: number,
  paddingTop = 0,
  paddingBottom = 0,
): { height: number; lines: number } {
  const line = lineHeight * Math.max(1, fontScale);
  const padding = paddingTop + paddingBottom;
  const lines = Math.max(1, Math.floor((maxHeight - padding) / line));
  return { height: lines * line + padding, lines };
}

export function mapInputKey({
  key,
  shiftKey = false,
  metaKey = false,
  ctrlKey = false,
}: PlatformKey): InputKeyEvent | null {
  return isInputKey(key) ? { key: INPUT_KEYS[key], shiftKey, metaKey, ctrlKey } : null;
}

function isInputKey(key: string): key is keyof typeof INPUT_KEYS {
  return Object.hasOwn(INPUT_KEYS, key);
}
