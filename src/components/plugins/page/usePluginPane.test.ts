// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { usePluginPane } from './usePluginPane';

const { open } = vi.hoisted(() => ({ open: vi.fn() }));
vi.mock('@/sync/browserPane/paneToggle', () => ({ hasBrowserPane: () => true, openCefBrowserPane: open }));

let machine: ReturnType<typeof manualCalls<[string, string, unknown], unknown>>;
const untilCalls = (count: number) => vi.waitFor(() => expect(machine.calls).toHaveLength(count));
const calls = () => machine.calls.map(({ args: [, method] }) => method);

beforeEach(() => {
  open.mockReset();
  machine = manualCalls();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(machine.call);
});

const draw = (pluginId: string) => {
  const pane =
    (visible: boolean, page = 'notes') =>
    () =>
      usePluginPane({ visible, machineId: 'm', pluginId, page, projectDir: '/home' });
  const { draw: drawAgain, results } = drawHook(pane(true));
  return {
    results,
    show: (page?: string) => drawAgain(pane(true, page)),
    hide: () => drawAgain(pane(false)),
  };
};

test('a page that is closed while it opens finishes opening, then closes; one that had not started is skipped', async () => {
  const { hide, show } = draw('garden');
  await untilCalls(1);
  hide();
  show('weather');
  hide();
  await machine.answer(0, { success: true, data: { html: '<p>Notes</p>' } });
  expect(machine.calls[1]?.args).toEqual([
    'm',
    'start-plugin-page-bridge',
    { pluginId: 'garden', sessionId: 'plugin:garden', contextParams: { project_dir: '/home' } },
    undefined,
  ]);
  await machine.answer(1, { success: true });
  expect(open).toHaveBeenCalledExactlyOnceWith('norvo-plugin://garden/notes', undefined);
  await machine.answer(2, { success: true });
  expect(calls()).toEqual(['get-host-plugin-page', 'start-plugin-page-bridge', 'stop-plugin-page-bridge']);
});

test('it returns why a page was not admitted, for as long as that page should show', async () => {
  // The steps of one plugin's pane run one after another, including those of another test.
  const { results, hide, show } = draw('pond');
  await untilCalls(1);
  await machine.answer(0, { success: true, data: {} });
  expect(results.at(-1)).toBe('Page not available: pond/notes');
  hide();
  expect(results.at(-1)).toBe(null);
  await untilCalls(2);
  await machine.answer(1, { success: true });

  show('weather');
  await untilCalls(3);
  await machine.answer(2, { success: true, data: { html: '<p>Rain</p>' } });
  await machine.answer(3, { success: false, error: 'No' });
  expect(results.at(-1)).toBe('Plugin page bridge admission failed');
  expect(open).not.toHaveBeenCalled();
});
