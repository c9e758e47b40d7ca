import { expect, test } from 'vitest';
import { modelV4ZhHans } from './simplifiedChinese';

test.each([
  ['今天 14:00', '今天 14:00 重置'],
  ['3 小时后', '3 小时后重置'],
])('only a Latin ending is set off: %s', (time, text) => {
  expect(modelV4ZhHans.qResets({ time })).toBe(text);
});
