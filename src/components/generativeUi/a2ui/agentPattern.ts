/**
 * Runs the regular expressions that agents write. They run at every key press, and some would take forever: "(a+)+"
 * tries every way of splitting a text. Such a pattern is not run, and neither is a very long one.
 */

const PATTERN_MAX_CHARS = 256;
const INPUT_MAX_CHARS = 1000;

/** Takes about a tenth of a second in the worst case. */
const MAX_WAYS = 5e7;

export type PatternResult = { isRun: false } | { isRun: true; match: RegExpExecArray | null };

/** An invalid pattern matches nothing. */
export function runAgentPattern(pattern: string, text: string): PatternResult {
  const input = text.slice(0, INPUT_MAX_CHARS);
  if (pattern.length > PATTERN_MAX_CHARS || waysToMatch(pattern, input.length) > MAX_WAYS) {
    return { isRun: false };
  }
  try {
    return { isRun: true, match: new RegExp(pattern).exec(input) };
  } catch {
    return { isRun: true, match: null };
  }
}

/** An escape, a class, the start of a group, a repetition, or any single character. */
const TOKEN =
  /\\[\s\S]|\[(?:\\[\s\S]|[^\]\\])*\]|\((?:\?(?:<?[=!]|:|<\w+>))?|[*+?]\??|\{(\d+)(,?)(\d*)\}\??|[\s\S]/g;

/** An upper bound for the number of attempts before it is certain that a text doesn't match. */
function waysToMatch(pattern: string, length: number): number {
  type Part = { alternatives: number; sequence: number; last: number };
  const newPart = (): Part => ({ alternatives: 0, sequence: 1, last: 1 });
  const waysOf = ({ alternatives, sequence, last }: Part) => alternatives + sequence * last;
  const outer: Part[] = [];
  let part = newPart();
  const add = (last: number) => {
    part = { ...part, sequence: part.sequence * part.last, last };
  };

  for (const [token, least = '', comma, most] of pattern.matchAll(TOKEN)) {
    if (token.startsWith('(')) {
      outer.push(part);
      part = newPart();
    } else if (token === ')') {
      const ways = waysOf(part);
      part = outer.pop() ?? newPart();
      add(ways);
    } else if (token === '|') {
      part = { ...newPart(), alternatives: waysOf(part) };
    } else if (/^[*+]/.test(token) || (comma && !most)) {
      part.last = part.last > 1 ? Number.POSITIVE_INFINITY : length + 1;
    } else if (/^\?/.test(token)) {
      part.last *= 2;
    } else if (least) {
      const max = Number(comma ? most : least);
      part.last = (max - Number(least) + 1) * part.last ** max;
    } else {
      add(1);
    }
  }
  const ways = waysOf(part);
  return pattern.startsWith('^') ? ways : ways * (length + 1);
}
