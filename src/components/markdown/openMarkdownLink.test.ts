import { router } from 'expo-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { openPluginActionLink } from '@/components/navigation/openPluginActionLink';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { openMarkdownLink } from './openMarkdownLink';

const device = vi.hoisted(() => ({ isDesktop: false }));
vi.hoisted(() => vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://one.example'));
vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => device.isDesktop,
  invokeDesktopHost: async () => null,
}));
vi.mock('expo-router', () => ({ router: { push: vi.fn(), navigate: vi.fn() } }));
vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn() }));
vi.mock('@/sync/browserPane/paneToggle', () => ({ openCefBrowserPane: vi.fn() }));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn(), confirm: vi.fn() } }));
vi.mock('@/components/navigation/openPluginActionLink', () => ({ openPluginActionLink: vi.fn() }));

beforeEach(() => {
  vi.resetAllMocks();
  vi.mocked(openWithOs).mockResolvedValue();
  vi.mocked(openPluginActionLink).mockResolvedValue();
  vi.mocked(openCefBrowserPane).mockResolvedValue();
  vi.mocked(Modal.confirm).mockResolvedValue(false);
});

/** Where the link led, as one line. */
function follow(url: string, isDesktop: boolean): string {
  device.isDesktop = isDesktop;
  openMarkdownLink(url, 's');
  const calls = [
    ...vi.mocked(router.push).mock.calls.map(([route]) => `push ${route}`),
    ...vi.mocked(router.navigate).mock.calls.map(([route]) => `navigate ${route}`),
    ...vi.mocked(openWithOs).mock.calls.map(([address]) => `system ${address}`),
    ...vi.mocked(openCefBrowserPane).mock.calls.map(([address]) => `pane ${address}`),
    ...vi.mocked(openPluginActionLink).mock.calls.map(([{ action }]) => `plugin ${action}`),
    ...vi.mocked(Modal.confirm).mock.calls.map(([, address]) => `ask ${address}`),
  ];
  return calls.join();
}

const INTERACTION = '/interact?machine=m&request=r';

test.each([
  ['https://one.example/app/interact?machine=m&request=r', `push ${INTERACTION}`, `push ${INTERACTION}`],
  ['norvo://interact?v=1&machine=m&request=r', `push ${INTERACTION}`, `push ${INTERACTION}`],
  ['norvo-host://plugin-action?machine=m&plugin=p&action=go', 'plugin go', 'plugin go'],
  ['NORVO://session/a?b=c', 'navigate /session/a?b=c', 'navigate /session/a?b=c'],
  ['norvo://auth/callback?code=1', '', ''],
  ['norvo://dev/inline-ui?md=YQ', '', ''],
  ['https://a.b', 'system https://a.b', 'pane https://a.b'],
  ['mailto:a@b.c', 'system mailto:a@b.c', 'system mailto:a@b.c'],
  ['SMS:1', 'system SMS:1', 'system SMS:1'],
  ['pay://send?to=a&sum=9000', 'ask pay://send?to=a&sum=9000', ''],
  ['javascript:alert(1)', 'ask javascript:alert(1)', ''],
  ['C:\\a.exe', 'ask C:\\a.exe', ''],
  ['a/b.ts', 'system a/b.ts', ''],
])('%s leads to "%s", and on the desktop to "%s"', (url, onPhone, onDesktop) => {
  expect(follow(url, false)).toBe(onPhone);
  vi.clearAllMocks();
  expect(follow(url, true)).toBe(onDesktop);
});

test('another app gets its address once the user has agreed', async () => {
  vi.mocked(Modal.confirm).mockResolvedValue(true);
  follow('pay://send', false);
  await vi.waitFor(() => expect(openWithOs).toHaveBeenCalledExactlyOnceWith('pay://send'));
});

test('a link that no app can open says so, except on the desktop', async () => {
  vi.mocked(openWithOs).mockRejectedValue(new Error('no app'));
  follow('mailto:a@b.c', true);
  follow('mailto:a@b.c', false);
  await vi.waitFor(() => expect(Modal.alert).toHaveBeenCalled());
  expect(Modal.alert).toHaveBeenCalledExactlyOnceWith(
    'Could not open the link',
    'No app here can open mailto: links.',
  );
});
