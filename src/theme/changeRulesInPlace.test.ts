// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { changeRulesInPlace } from './changeRulesInPlace';

const A = '.a{top:0;}';
const QUOTED = '.b::after{content:"}";}';
const MEDIA = '@media (min-width:300px){.a{top:1px;}.c{top:2px;}}';
const REFUSED = '.d::-other-browser{top:3px;}';

test('the sheet holds the rules of the last text, and only those that changed were touched', () => {
  const tag = document.head.appendChild(document.createElement('style'));
  const cssRules: string[] = [];
  const insertRule = vi.fn((rule: string, index: number) => {
    if (rule === REFUSED) throw new SyntaxError(rule);
    cssRules.splice(index, 0, rule);
  });
  const deleteRule = (index: number) => cssRules.splice(index, 1);
  Object.defineProperty(tag, 'sheet', { value: { cssRules, insertRule, deleteRule } });
  changeRulesInPlace(tag);
  const write = (rules: string[]) => Reflect.set(tag, 'innerText', rules.join(''));

  for (const rules of [[A, MEDIA], [A, QUOTED, MEDIA], [QUOTED, MEDIA], [], [A, A]]) {
    write(rules);
    expect(cssRules).toEqual(rules);
  }
  expect(insertRule.mock.calls.map(([rule]) => rule)).toEqual([A, MEDIA, QUOTED, A, A]);

  write([REFUSED, A, MEDIA]);
  write([REFUSED, MEDIA]);
  expect(cssRules.slice(1)).toEqual([MEDIA]);
});
