/*
 * Checks where a web link pressed in a thread ends up: in the pane of the conversation on screen,
 * or in the system's browser. The store and the toggle are real, while both destinations are mocks
 * whose calls are compared.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { openWithOs } from '@/platform/openWithOs';
import { openPane } from './paneOpening';
import { useCefBrowserPaneStore } from './paneStore';
import { openCefBrowserPane } from './paneToggle';

vi.mock('@/platform/desktopHost', () => ({ insideDesktopHost: () => true }));
vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn() }));
// This also covers the import that the toggle makes only when it is called.
vi.mock('./paneOpening', () => ({ closePane: vi.fn(), openPane: vi.fn() }));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

const MAC = 'Macintosh; Intel Mac OS X 10_15_7';

test.each([
  ['beside the conversation on screen on macOS', MAC, 'garden', true],
  ['beside the conversation on screen on Windows', 'Windows NT 10.0; Win64; x64', 'garden', true],
  ["in the system's browser on Linux, whose host has no pane", 'X11; Linux x86_64', 'garden', false],
  ["in the system's browser while no conversation is on screen", MAC, null, false],
])('a link of a thread opens %s', async (_where, system, activeSessionId, isBeside) => {
  vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (${system})` });
  useCefBrowserPaneStore.setState({ activeSessionId });
  // The id "thread" is dropped because the address is a web page, so the active conversation,
  // "garden", becomes the owner.
  await openCefBrowserPane('https://example.com', 'thread');
  expect(vi.mocked(openPane).mock.calls).toEqual(isBeside ? [['garden', 'https://example.com']] : []);
  expect(vi.mocked(openWithOs).mock.calls).toEqual(isBeside ? [] : [['https://example.com']]);
});
