import { expect, test } from 'vitest';
import { setCurrentLanguage, t, textsReady } from '.';

test.each([
  ['zh-Hans', '今天 14:00', '今天 14:00 恢复 20%'],
  ['zh-Hans', '3 小时后', '3 小时后恢复 20%'],
  ['zh-Hant', '今天 14:00', '今天 14:00 恢復 20%'],
  ['de', 'in 3 h', '20% back in 3 h'],
])(
  '%s has its own model settings or the English ones, and sets off a Latin ending: %s',
  async (code, time, text) => {
    setCurrentLanguage(code);
    await textsReady();
    expect(t('modelV4.qRestores', { time, percent: 20 })).toBe(text);
  },
);
