// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { machineGetSkillDetails } from '@/sync/ops/skills';
import { storage } from '@/sync/store/storage';
import { SkillDetailModal } from './SkillDetailModal';

const host = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { isThere: true, command: vi.fn(async () => {}) };
});
vi.mock('@/platform/desktopHost', async (original) => ({
  ...(await original<object>()),
  insideDesktopHost: () => host.isThere,
  invokeDesktopHost: host.command,
}));
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('@/sync/ops/skills');

const SKILL = { id: 'haiku', name: 'Haiku', enabled: true, source: 'user', path: '/home/me/haiku' };

async function open(machineId: string) {
  const root = createRoot(document.createElement('div'));
  const nothing = () => {};
  const draw = () =>
    act(async () =>
      root.render(
        <SkillDetailModal
          machineId={machineId}
          skill={{ ...SKILL }}
          onClose={nothing}
          onToggle={nothing}
          onRemove={nothing}
        />,
      ),
    );
  await draw();
  await draw();
  return {
    folder: document.querySelector<HTMLElement>('[data-testid="skill-folder"]'),
    close: () => act(() => root.unmount()),
  };
}

afterEach(() => vi.clearAllMocks());

test.each([
  [true, 'own', true],
  [true, 'other', false],
  [false, 'own', false],
])(
  'in the desktop app: %s, a skill on the %s machine: its folder can be opened: %s',
  async (isThere, id, can) => {
    host.isThere = isThere;
    storage.setState({ localMachineId: 'own' });
    const { folder, close } = await open(id);
    act(() => folder?.click());
    expect(host.command.mock.calls).toEqual(can ? [['open_url', { url: SKILL.path }]] : []);
    close();
  },
);

test('the details of a skill that was listed without instructions are requested once', async () => {
  vi.mocked(machineGetSkillDetails).mockResolvedValue({ ...SKILL });
  const { close } = await open('own');
  expect(machineGetSkillDetails).toHaveBeenCalledTimes(1);
  close();
});
