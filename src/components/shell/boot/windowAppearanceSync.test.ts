import { expect, test } from 'vitest';
import { createWindowAppearanceSync } from './windowAppearanceSync';

test('of the values that wait only the latest is applied, and a failure on the way reaches all who asked', async () => {
  const applied: string[] = [];
  const request = createWindowAppearanceSync(async (value: string) => {
    applied.push(value);
    if (applied.length === 1) throw new Error('no window');
  });

  const completions = ['dark', 'light', 'dark', 'light'].map(request);
  expect(new Set(completions).size).toBe(1);
  await expect(completions[0]).rejects.toThrow('no window');
  expect(applied).toEqual(['dark', 'light']);

  await request('dark');
  expect(applied).toEqual(['dark', 'light', 'dark']);
});
