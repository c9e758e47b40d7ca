// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { apiSocket } from '@/sync/apiSocket';
import { PluginSecureInputFormPanel } from './PluginSecureInputFormPanel';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const ask = vi.spyOn(apiSocket, 'machineRPC');
const form = { title: 'Forecast', description: 'Needs a key.', buttonLabel: 'Enter', action: 'key' };
const able = (flag: unknown) => ({ data: { capabilities: { rpcBuiltinCommandDependency: flag } } });

test.each<[string, () => Promise<unknown>, boolean, string]>([
  ['is ready', async () => able(true), true, ''],
  ['says "true" and not true', async () => able('true'), false, 'Upgrade Norvo'],
  ['says nothing', async () => ({ success: true }), false, 'Upgrade Norvo'],
  ['refuses', async () => ({ success: false, ...able(true) }), false, 'Upgrade Norvo'],
  ['is away', () => Promise.reject(new Error('offline')), false, 'Could not connect to the host'],
])('a secret can be entered only if the machine supports it: it %s', async (_case, answer, isReady, note) => {
  ask.mockImplementation(answer);
  const place = document.createElement('div');
  const root = createRoot(place);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<PluginSecureInputFormPanel machineId="m" pluginId="p" form={form} />));
  expect(place.querySelector('button')?.getAttribute('aria-disabled')).toBe(isReady ? null : 'true');
  expect(place.querySelector('[role=alert]')?.textContent ?? '').toContain(note);
});
