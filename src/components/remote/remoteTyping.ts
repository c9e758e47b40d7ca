/** Translates changes of a hidden text field into keys and text for the controlled computer. */
import { frames, type RemoteControlFrame, textFrames } from './remoteFrames';

const SENTINEL_LENGTH = 64;
const MAX_TYPED = 256;

/** The initial content of the hidden field, so that the on-screen keyboard always has something to delete. */
export const SENTINEL = '1'.repeat(SENTINEL_LENGTH);

export function typingFrames(previous: string, next: string): RemoteControlFrame[] {
  const before = [...previous];
  const after = [...next];
  let kept = 0;
  while (kept < before.length && before[kept] === after[kept]) kept++;
  return [
    ...before.slice(kept).map(() => frames.key(['backspace'])),
    ...after
      .slice(kept)
      .join('')
      .split(/\r\n|\r|\n/)
      .flatMap((line, index) => [...(index > 0 ? [frames.key(['enter'])] : []), ...textFrames(line)]),
  ];
}

/**
 * Finds the text that was changed. Phones handle a reset of the field a moment late, and report changes of the old
 * content until then. With the wrong text, one key would delete or repeat much of what was typed. So the most similar
 * one counts.
 */
export function changedText(candidates: readonly [string, ...string[]], next: string): string {
  const distanceTo = (text: string) => {
    let kept = 0;
    while (kept < text.length && text[kept] === next[kept]) kept++;
    return text.length + next.length - 2 * kept;
  };
  return candidates.reduce((best, text) => (distanceTo(text) < distanceTo(best) ? text : best));
}

/** True when the field has few characters left to delete, or has become long. */
export function needsSentinelReset(text: string): boolean {
  const { length } = [...text];
  return length < SENTINEL_LENGTH / 2 || length > SENTINEL_LENGTH + MAX_TYPED;
}
