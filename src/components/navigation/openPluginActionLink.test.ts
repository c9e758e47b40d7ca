/*
 * Follows a plugin link from its text to what opens in the end. The parser and the route check run
 * for real, while the router, the dialogs, the toasts, the operating system and the machine are
 * mocked. A test sets the machine's answer, runs the link and reads the recorded calls.
 */
import { router } from 'expo-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { askMachineCall } from '@/components/ui/request/askMachineCall';
import { showToast } from '@/components/ui/toast/toast';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { askMachine, type MachineAnswer } from '@/sync/ops/envelope';
import { setCurrentRoute } from '@/utils/currentRoute';
import { openPluginActionLink } from './openPluginActionLink';
import { parsePluginActionLink, pluginInAppRoute } from './pluginActionLink';

vi.mock('expo-router', () => ({ router: { push: vi.fn() } }));
vi.mock('@/components/ui/request/askMachineCall', () => ({ askMachineCall: vi.fn() }));
vi.mock('@/components/ui/toast/toast', () => ({ showToast: vi.fn() }));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));
vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn() }));
// Makes each machine count as this computer, hence "local" in the requests below.
vi.mock('@/sync/daemonTransport', () => ({ isMachineThisComputer: async () => true }));
vi.mock('@/sync/ops/envelope', () => ({ askMachine: vi.fn() }));

/**
 * The `context` in it must reach neither the question to the user nor the plugin.
 */
const LINK = { machineId: 'm', pluginId: 'p', action: 'go', params: { a: 1, context: 'forged' } };

// The reset also drops what a test has set as an answer, so the defaults have to follow it: URLs
// open, and the user agrees.
beforeEach(() => {
  vi.resetAllMocks();
  vi.mocked(openWithOs).mockResolvedValue();
  vi.mocked(askMachineCall).mockResolvedValue(true);
});
afterEach(() => void vi.useRealTimers());

const link = (query: string) => `norvo-host://plugin-action?${query}`;

// A plus is a space and gets trimmed at the ends, while `%2B` stays a real plus. Of two equal
// names the last counts, and empty `params` mean an empty object. `%E0%A4` is a UTF-8 sequence cut
// short: it spoils the whole link, even under a name that nobody reads.
test.each([
  [link('machine=m&plugin=+p+&action=go'), { machineId: 'm', pluginId: 'p', action: 'go', params: {} }],
  [link('machine=m&plugin=p&action=a%2Bb&params=%7B%22c%22%3A1%7D'), { action: 'a+b', params: { c: 1 } }],
  [` NORVO-HOST://Plugin-Action/?machine=m&plugin=p&action=a&action=b&params=`, { action: 'b', params: {} }],
  [link('machine=m&plugin=p'), null],
  [link('machine=m&plugin=p&action=%20'), null],
  [link('machine=m&plugin=p&action=a&x=%E0%A4'), null],
  [link('machine=m&plugin=p&action=a&params=[]'), null],
  [link('machine=m&plugin=p&action=a&params={'), null],
  ['norvo://plugin-action?machine=m&plugin=p&action=a', null],
])('%s reads as %j', (text, parsed) => {
  if (parsed) expect(parsePluginActionLink(text)).toMatchObject(parsed);
  else expect(parsePluginActionLink(text)).toBeNull();
});

// The long route has 513 characters with its slash, one more than allowed. Encoded backslashes and
// slashes are refused like plain ones.
test.each([
  ['/session/a?b', true],
  ['//evil.example', false],
  ['/%5Cevil.example', false],
  ['/%09%2Fevil.example', false],
  ['/a\\b', false],
  ['/a\nb', false],
  [`/${'a'.repeat(512)}`, false],
  [7, false],
])('%j is a route of the app: %s', (value, isRoute) => {
  expect(pluginInAppRoute(value)).toBe(isRoute ? value : null);
});

// A usable route wins over the URL, a refused one gives way to it, and an answer without data
// still ends in a toast.
test.each([
  [{ inAppRoute: '/a', openUrl: 'x:' }, 'push /a'],
  [{ inAppRoute: '//a', openUrl: 'xy:z' }, 'open xy:z'],
  [undefined, 'toast Done'],
])('the answer %j leads to "%s"', async (data, outcome) => {
  vi.mocked(askMachine).mockResolvedValue({ success: true, data });
  await openPluginActionLink(LINK, false);
  // The first toast is left out, because it announces the connection before there is an answer.
  const outcomes = [
    ...vi.mocked(router.push).mock.calls.map(([route]) => `push ${route}`),
    ...vi.mocked(openWithOs).mock.calls.map(([url]) => `open ${url}`),
    ...vi
      .mocked(showToast)
      .mock.calls.slice(1)
      .map(([{ title }]) => `toast ${title}`),
  ];
  expect(outcomes).toEqual([outcome]);
  const params = { a: 1, context: { tappedOn: 'local' } };
  expect(askMachine).toHaveBeenCalledWith('m', 'plugin-rpc', { pluginId: 'p', method: 'go', params });
});

// Each attempt fails here, so the whole list is gone through. The empty text and the number are
// filtered out, and the file and the program are refused before `openWithOs` is called. The list
// for iOS isn't used on the platform of the test.
test('after a URL that does not open come its fallbacks, but no file or program, then the message of the plugin', async () => {
  vi.mocked(openWithOs).mockRejectedValue(new Error('no app'));
  const openFallbackUrls = {
    default: ['two:', '', 7, 'file:///a', 'C:\\a.exe', 'https://a'],
    ios: ['four:'],
  };
  const data = { openUrl: 'one:', openFallbackUrls, openFailedMessage: 'Install it.' };
  vi.mocked(askMachine).mockResolvedValue({ success: true, data });
  await openPluginActionLink(LINK, false);
  expect(vi.mocked(openWithOs).mock.calls.flat()).toEqual(['one:', 'two:', 'https://a']);
  expect(Modal.alert).toHaveBeenCalledExactlyOnceWith('Could not open the link', 'Install it.');
});

test.each([
  ['/chat', 'xy:z'],
  ['/elsewhere', undefined],
])(
  'an action without an answer is not repeated; for who is at %s then, it opens %s',
  async (place, opened) => {
    // The clock has to be replaced before the link runs, or its 15 seconds would be real ones.
    vi.useFakeTimers();
    setCurrentRoute('/chat');
    const { call, answer } = manualCalls<unknown[], MachineAnswer>();
    vi.mocked(askMachine).mockImplementation(call);
    const first = openPluginActionLink(LINK, false);
    await vi.advanceTimersByTimeAsync(15_000);
    expect(Modal.alert).toHaveBeenCalledExactlyOnceWith(
      'Still working',
      'The plugin did not answer within 15 seconds.',
    );
    // The same link gives the same key, so the second tap ends in a toast while the first still
    // waits.
    await openPluginActionLink(LINK, false);
    expect(showToast).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Still working' }));
    expect(askMachine).toHaveBeenCalledOnce();

    // Set before the answer arrives, because the place is compared at that moment.
    setCurrentRoute(place);
    await answer(0, { success: true, data: { openUrl: 'xy:z' } });
    await first;
    expect(vi.mocked(openWithOs).mock.lastCall?.[0]).toBe(opened);
    // With the first run finished, its key is free again and the same link reaches the machine.
    vi.mocked(askMachine).mockResolvedValue({ success: false, error: 'Not allowed' });
    await openPluginActionLink(LINK, false);
    expect(Modal.alert).toHaveBeenLastCalledWith('Could not run the plugin action', 'Not allowed');
  },
);

// The user is shown the values without `context`, and a refusal means that nothing is sent.
test.each([true, false])(
  'a link runs only after the user has agreed (from outside: %s)',
  async (isOutside) => {
    vi.mocked(askMachineCall).mockResolvedValue(false);
    await openPluginActionLink(LINK, isOutside);
    const call = { machineId: 'm', pluginId: 'p', name: 'go', values: { a: 1 } };
    expect(askMachineCall).toHaveBeenCalledExactlyOnceWith(call, { isOutside });
    expect(askMachine).not.toHaveBeenCalled();
  },
);
