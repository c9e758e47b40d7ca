// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useChangelog } from './useChangelog';

const notes = vi.hoisted(() => ({ latest: 3, viewed: 0 }));
vi.mock('./changelog', () => ({
  getLatestVersion: () => notes.latest,
  getLastViewedVersion: () => notes.viewed,
  setLastViewedVersion: (version: number) => {
    notes.viewed = version;
  },
}));

beforeEach(() => Object.assign(notes, { latest: 3, viewed: 0 }));

test('a new device has no unread notes, and the next release counts as new until its notes are read', () => {
  expect(drawHook(useChangelog).now().hasUnread).toBe(false);
  expect(notes.viewed).toBe(3);

  notes.latest = 4;
  const news = drawHook(useChangelog);
  expect(news.now().hasUnread).toBe(true);
  act(() => news.now().markAsRead());
  expect([news.now().hasUnread, notes.viewed]).toEqual([false, 4]);
});

test('without release notes, nothing is new and nothing is stored', () => {
  notes.latest = 0;
  const { hasUnread, markAsRead } = drawHook(useChangelog).now();
  act(markAsRead);
  expect([hasUnread, notes.viewed]).toEqual([false, 0]);
});
