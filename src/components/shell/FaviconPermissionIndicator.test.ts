// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { FaviconPermissionIndicator } from './FaviconPermissionIndicator';

test('the icon is marked while a session that is online waits for a permission', () => {
  // One entry in `requests` is enough; an empty object would count as nothing pending.
  const agentState = { requests: { call: { tool: 'shell', arguments: {} } } };
  const apply = (active: boolean) =>
    act(() => storage.getState().applySessions([sessionRow({ active, agentState })]));
  // Looks the link up at each call, so the test holds no stale element.
  const icon = () => document.querySelector('link[rel="icon"]')?.getAttribute('href');
  drawHook(FaviconPermissionIndicator);

  apply(true);
  expect(icon()).toMatch(/^\/favicon-active\.png\?t=\d+$/);
  // The request is still there, so only the session going offline can clear the mark.
  apply(false);
  expect(icon()).toMatch(/^\/favicon\.png\?t=\d+$/);
});
