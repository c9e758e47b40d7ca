/** When a dictation starts a new segment, and which of its first texts count. */

/** Below this level a block counts as a pause between words. */
const QUIET_RMS = 0.015;

const LETTER_OR_DIGIT = /^[A-Za-z0-9\u3400-\u9fff\uf900-\ufaff]$/;

/** The root mean square of the block's samples, from 0 to 1. */
export function blockRms(block: Int16Array): number {
  let squares = 0;
  for (const sample of block) squares += (sample / 32_768) ** 2;
  return block.length > 0 ? Math.sqrt(squares / block.length) : 0;
}

/** Past the soft limit the first pause ends a segment, so that no word is cut; at the hard limit it ends regardless. */
export function shouldRollSegment(
  lengthMs: number,
  rms: number,
  { softMs, hardMs }: { softMs: number; hardMs: number },
): boolean {
  return lengthMs >= hardMs || (lengthMs >= softMs && rms < QUIET_RMS);
}

/**
 * Recognisers sometimes begin with a stray mark. If it counted as text, a broken stream could no longer be replayed.
 */
export function isJunkFirstPartial(text: string): boolean {
  const characters = [...text.trim()];
  return characters.length === 0 || (characters.length === 1 && !LETTER_OR_DIGIT.test(characters[0] ?? ''));
}
