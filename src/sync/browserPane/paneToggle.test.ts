import { afterEach, expect, test, vi } from 'vitest';
import { openWithOs } from '@/platform/openWithOs';
import { openPane } from './paneOpening';
import { openCefBrowserPane } from './paneToggle';

vi.mock('@/platform/desktopHost', () => ({ insideDesktopHost: () => true }));
vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn() }));
vi.mock('./paneOpening', () => ({ closePane: vi.fn(), openPane: vi.fn() }));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

test.each([
  ['beside the conversation on macOS', 'Macintosh; Intel Mac OS X 10_15_7', true],
  ['beside the conversation on Windows', 'Windows NT 10.0; Win64; x64', true],
  ["in the system's browser on Linux, whose host has no pane", 'X11; Linux x86_64', false],
])('a link in the desktop app opens %s', async (_where, system, isBeside) => {
  vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (${system})` });
  await openCefBrowserPane('https://example.com', 'garden');
  expect(vi.mocked(openPane).mock.calls).toEqual(isBeside ? [['garden', 'https://example.com']] : []);
  expect(vi.mocked(openWithOs).mock.calls).toEqual(isBeside ? [] : [['https://example.com']]);
});
