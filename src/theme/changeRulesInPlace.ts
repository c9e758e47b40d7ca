/**
 * In a browser the style runtime writes its whole sheet anew for every style that comes or goes, and the browser then
 * parses all of it and restyles the whole page: 10 ms each time beside a long chat, several times for one message.
 */

/** Takes the place of a rule that this browser refuses, so that the others keep their indexes. */
const EMPTY_RULE = '@media not all{}';
const BRACE_OR_QUOTED = /[{}]|"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'/g;

/** From now on, a text that is written to the empty tag changes only the rules in which it differs from the last. */
export function changeRulesInPlace(tag: HTMLStyleElement): void {
  const { sheet } = tag;
  if (!sheet || sheet.cssRules.length > 0) return;
  let current: readonly string[] = [];
  Object.defineProperty(tag, 'innerText', {
    configurable: true,
    set(text: string) {
      const rules = splitRules(text);
      replaceChanged(sheet, current, rules);
      current = rules;
    },
  });
}

function replaceChanged(sheet: CSSStyleSheet, before: readonly string[], after: readonly string[]): void {
  const shorter = Math.min(before.length, after.length);
  let head = 0;
  while (head < shorter && before[head] === after[head]) head += 1;
  let tail = 0;
  while (head + tail < shorter && before.at(-1 - tail) === after.at(-1 - tail)) tail += 1;

  for (let index = before.length - tail - 1; index >= head; index--) sheet.deleteRule(index);
  after.slice(head, after.length - tail).forEach((rule, offset) => {
    try {
      sheet.insertRule(rule, head + offset);
    } catch {
      sheet.insertRule(EMPTY_RULE, head + offset);
    }
  });
}

/** A media query with all that it holds is one rule. */
function splitRules(text: string): string[] {
  const rules: string[] = [];
  let depth = 0;
  let start = 0;
  for (const { 0: found, index } of text.matchAll(BRACE_OR_QUOTED)) {
    if (found === '{') depth += 1;
    else if (found === '}' && --depth === 0) {
      rules.push(text.slice(start, index + 1));
      start = index + 1;
    }
  }
  return rules;
}
