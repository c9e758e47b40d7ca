/*
 * Checks when a transcript's window is cut back after new messages were merged in, and at which
 * end. The first test uses messages that make one row each, so that message counts are row counts.
 * The second uses thoughts, which fold, to show that rows are what the limit counts.
 */
import { expect, test } from 'vitest';
import type { DisplayMessage } from '../reducer/reducerTypes';
import { selectIncrementalTimelineWindow } from './incrementalWindow';

const transcript = (count: number): DisplayMessage[] =>
  Array.from({ length: count }, (_, at) => ({
    kind: 'user-text',
    id: `m${at}`,
    realID: `r${at}`,
    createdAt: at,
    text: 'hi',
  }));

// At the latest end a window may reach 150 rows; the 151st cuts it to the newest 100, m51 to m150.
// At the older end there is no such slack: growing to 120 cuts at once to m0 to m99. A merge that
// adds nothing leaves the window whole, even at 400.
test.each([
  { direction: 'latest', from: 149, to: 150, kept: ['m0', 'm149'], older: false, newer: false },
  { direction: 'latest', from: 150, to: 151, kept: ['m51', 'm150'], older: true, newer: false },
  { direction: 'latest', from: 400, to: 400, kept: ['m0', 'm399'], older: false, newer: false },
  { direction: 'older', from: 119, to: 120, kept: ['m0', 'm99'], older: false, newer: true },
  { direction: 'older', from: 120, to: 120, kept: ['m0', 'm119'], older: false, newer: false },
] as const)('a window at its $direction end grows from $from to $to messages', (row) => {
  const merged = transcript(row.to);
  const window = selectIncrementalTimelineWindow({
    existing: merged.slice(0, row.from),
    merged,
    direction: row.direction,
  });
  expect([window.messages[0]?.id, window.messages.at(-1)?.id]).toEqual(row.kept);
  expect(window).toMatchObject({
    trimmedOlder: row.older,
    trimmedNewer: row.newer,
  });
});

test('many messages in few rows stay', () => {
  const steps = transcript(400).map(
    ({ id, createdAt }): DisplayMessage => ({
      kind: 'agent-text',
      id,
      createdAt,
      text: 'hm',
      isThinking: true,
    }),
  );
  const input = {
    existing: steps.slice(1),
    merged: steps,
    direction: 'latest',
  } as const;
  // The 400 thoughts fold into so few rows that the merged array itself comes back.
  expect(selectIncrementalTimelineWindow(input).messages).toBe(steps);
  const limits = { maxVisibleRows: 1, slackRows: 1, foldMemberLimit: 100 };
  // Groups of 100 make four rows, more than the 1 + 1 allowed, so one row of 100 messages is kept.
  expect(selectIncrementalTimelineWindow({ ...input, limits }).messages).toHaveLength(100);
});
