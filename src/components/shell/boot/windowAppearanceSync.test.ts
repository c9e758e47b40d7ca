/*
 * Checks how requests made during a run are merged, and that a new run can follow a failed one.
 */
import { expect, test } from 'vitest';
import { createWindowAppearanceSync } from './windowAppearanceSync';

test('only the latest waiting value is applied, and a failure rejects all pending calls', async () => {
  const applied: string[] = [];
  const request = createWindowAppearanceSync(async (value: string) => {
    applied.push(value);
    if (applied.length === 1) throw new Error('no window');
  });

  // The first 'dark' is applied within its own call. The other three overwrite one another while
  // it is pending, which leaves 'light'.
  const completions = ['dark', 'light', 'dark', 'light'].map(request);
  expect(new Set(completions).size).toBe(1);
  await expect(completions[0]).rejects.toThrow('no window');
  expect(applied).toEqual(['dark', 'light']);

  await request('dark');
  expect(applied).toEqual(['dark', 'light', 'dark']);
});
