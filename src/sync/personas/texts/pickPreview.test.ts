/*
 * Pins down how a stored message turns into the single line shown in a list for picking a persona,
 * and how its time is worded. Rows go in as plain objects shaped like the newest messages of a
 * conversation. The tests share no state, and the date test passes its own current time, so the
 * day it runs on doesn't matter.
 */
import { expect, test } from 'vitest';
import {
  formatPickTime,
  pickPreviewFromRows,
  plainPreviewLine,
  previewRowText,
  resolveInlinePickPreview,
} from './pickPreview';

const agentRow = (data: object) => ({ role: 'assistant', text: JSON.stringify({ content: { data } }) });

test('markdown becomes one plain line', () => {
  const text =
    '# Plan\n> 1. **Done** see [log](x) ![shot](y)\n```ts\nconst hidden = 1;\n```\n - a | b\n2) `c`_d_ ~~e~~';
  expect(plainPreviewLine(text)).toBe('Plan 1. Done see log shot a b cd e');
});

test.each([
  [{ role: 'user', text: 'two\nlines' }, 'two lines'],
  [{ role: 'user', text: '/home/u/uploads/0a1b2c3d-plan.pdf\n\nlook' }, 'look'],
  [{ role: 'user', text: '/home/u/uploads/0a1b2c3d-plan.pdf' }, '[文件]'],
  [agentRow({ type: 'message', message: 'Hi' }), 'Hi'],
  [agentRow({ type: 'tool-call', message: 'no reply' }), null],
  [{ role: 'assistant', text: '{"other":1}' }, null],
  [{ role: 'assistant', text: 'not JSON' }, 'not JSON'],
  [{ role: 'user', text: ' ' }, null],
])('%j reads %s', (row, text) => {
  expect(previewRowText(row)).toBe(text);
});

test('of several messages the newest with words counts, and a long line is cut', () => {
  const rows = [
    { role: 'user', text: 'first', createdAt: 1 },
    { ...agentRow({ type: 'tool-call' }), createdAt: 9 },
    { role: 'user', text: 'x'.repeat(81), createdAt: 5 },
  ];
  // The row at 9 is newer but holds no words, so the one at 5 is taken. Its 81 characters exceed
  // the limit of 80 and become 79 plus the ellipsis.
  expect(pickPreviewFromRows(rows)).toEqual({ text: `${'x'.repeat(79)}…`, at: 5 });
  expect(pickPreviewFromRows(rows.slice(1, 2))).toBeNull();
});

test('of the previews in the lists the first one counts, even when it is blank', () => {
  const second = { text: 'y'.repeat(80), at: 2 };
  // The blank first preview blocks the second, leaving the fallback time 7.
  expect(resolveInlinePickPreview({ text: ' ' }, second, 7)).toEqual({ text: '', at: 7 });
  expect(resolveInlinePickPreview(null, second, 7)).toEqual(second);
  expect(resolveInlinePickPreview(null, null, 0)).toBeNull();
});

test('a time of today shows as the time of day, and an earlier one as its date', () => {
  const now = new Date(2024, 2, 10, 0, 30).getTime();
  const at = (...date: [number, number, number, number, number]) =>
    formatPickTime(new Date(...date).getTime(), now);
  expect(at(2024, 2, 10, 0, 5)).toBe('00:05');
  // This is 31 minutes before `now`, yet yesterday: midnights are compared, not elapsed hours.
  expect(at(2024, 2, 9, 23, 59)).toBe('昨天');
  expect(at(2024, 2, 7, 12, 0)).toBe('3月7日');
  expect(at(2023, 11, 31, 12, 0)).toBe('2023/12/31');
  expect(formatPickTime(0, now)).toBe('');
});
