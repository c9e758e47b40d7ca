import { expect, test } from 'vitest';
import { groupHookPoints } from './hookGroups';

test("hook points are in the order of an agent's work, and unknown ones come last", () => {
  const point = (event: string) => ({ event, blockable: false, emitted: true, hooks: [] });
  const groups = groupHookPoints(
    ['toString', 'Stop', 'Notification', 'Brand-new', 'UserPromptSubmit'].map(point),
  );
  expect(groups.map(({ id, points }) => [id, points.map(({ event }) => event)])).toEqual([
    ['turn', ['UserPromptSubmit', 'Stop']],
    ['other', ['Notification', 'toString', 'Brand-new']],
  ]);
});
