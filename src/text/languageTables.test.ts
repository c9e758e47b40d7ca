import { expect, test } from 'vitest';
import { setCurrentLanguage, t, textForKey, textsReady } from '.';

test.each([
  ['zh-Hans', '今天 14:00', '今天 14:00 恢复 20%'],
  ['zh-Hans', '3 小时后', '3 小时后恢复 20%'],
  ['zh-Hant', '今天 14:00', '今天 14:00 恢復 20%'],
  ['ru', 'in 3 h', '20% back in 3 h'],
])(
  '%s has its own model settings or the English ones, and sets off a Latin ending: %s',
  // The first one to choose a language waits for its table to be compiled.
  { timeout: 60_000 },
  async (code, time, text) => {
    setCurrentLanguage(code);
    await textsReady();
    expect(t('modelV4.qRestores', { time, percent: 20 })).toBe(text);
  },
);

test('only textForKey takes a key that the compiler cannot know', () => {
  setCurrentLanguage('en');
  const fromOutside: string = 'cancel';
  // @ts-expect-error: the type check fails here once `t` takes any string again
  t(`nope.${fromOutside}`);
  expect([textForKey(`common.${fromOutside}`), textForKey('nope.x')]).toEqual(['Cancel', 'nope.x']);
});
