// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import { ProfileEditorDialog, type ProfileEditorDialogProps } from './ProfileEditorDialog';

const machine = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  Object.assign(Element.prototype, { animate: () => ({ finished: Promise.resolve() }) });
  return { discover: vi.fn(), change: vi.fn() };
});
// The package's main file works only on phones.
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('@/sync/ops/profiles', async (original) => ({
  ...(await original<object>()),
  machineDiscoverModels: machine.discover,
  machineChangeProfile: machine.change,
}));

/** A dialog stays in the document for a moment after it has closed. */
const find = (id: string) =>
  document.querySelector<HTMLElement>(`[role=dialog]:not([inert]) [data-testid="${id}"]`);
const press = (id: string) => act(async () => find(id)?.click());
const type = (id: string, text: string) =>
  act(async () => {
    const field = find(id);
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
    field?.dispatchEvent(new Event('input', { bubbles: true }));
  });

const endpoint = { base_url: 'https://own.test', model: 'own' };
const profile = LlmProfileSchema.parse({ id: 'p', name: 'Own', chat: endpoint, compress: endpoint });

function draw() {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const show = (props: Partial<ProfileEditorDialogProps>) =>
    act(async () =>
      root.render(
        <ProfileEditorDialog
          machineId="a"
          profiles={[profile]}
          target={null}
          onClose={() => {}}
          {...props}
        />,
      ),
    );
  return { show, unmount: () => act(async () => root.unmount()) };
}

test('a late discovery does not change a profile that was opened since, which is saved on its own machine', async () => {
  const { show, unmount } = draw();
  let answer = (_: object) => {};
  machine.discover.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  machine.change.mockResolvedValue({ success: true });

  await show({ target: 'new' });
  await type('profile-api-key', 'key of another vendor');
  await press('profile-fetch-models');
  expect(machine.discover).toHaveBeenCalledWith(
    'a',
    expect.objectContaining({ apiKey: 'key of another vendor' }),
  );
  await show({ target: null });
  await show({ target: profile });
  await act(async () => answer({ success: true, models: [{ id: 'm', name: 'M', groups: [] }], groups: [] }));
  expect(find('profile-discovered-model-list')).toBeNull();

  await show({ target: profile, machineId: 'b' });
  await press('profile-save');
  const [machineId, changed, change] = machine.change.mock.lastCall ?? [];
  const renamed = { ...changed, name: 'Renamed elsewhere' };
  expect([machineId, changed.id, change(renamed)]).toEqual(['a', 'p', renamed]);
  await unmount();
});
