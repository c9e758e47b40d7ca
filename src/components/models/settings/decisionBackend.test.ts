import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { backendControls, saveDecisionEndpoint } from './decisionBackend';

const ask = vi.spyOn(apiSocket, 'machineRPC');
const calls = () => ask.mock.calls.map(([, method, params]) => [method, params]);

test.each([
  [{ kind: 'managed' }, []],
  [{ kind: 'byok', endpointConfigurable: true }, ['key']],
  [{ kind: 'custom' }, ['endpoint', 'key']],
  [{ kind: 'custom', acceptsKey: false }, ['endpoint']],
  [{ kind: 'self-hosted' }, ['endpoint']],
  [{ kind: 'self-hosted', endpointConfigurable: false, acceptsKey: true }, ['key']],
])('the decision backend %j allows setting %j', (backend, offered) => {
  const controls = backendControls(backend);
  expect([controls.endpoint && 'endpoint', controls.key && 'key'].filter(Boolean)).toEqual(offered);
});

test('the model of a decision backend is saved only after its endpoint', async () => {
  ask.mockResolvedValueOnce({ success: false, error: 'No.' }).mockResolvedValue({ success: true });
  expect(await saveDecisionEndpoint('m', 'own', { url: 'x', model: 'y' })).toMatchObject({ error: 'No.' });
  await saveDecisionEndpoint('m', 'own', { url: ' ', model: ' ' });
  expect(calls()).toEqual([
    ['set-decision-endpoint', { backend: 'own', url: 'x' }],
    ['set-decision-endpoint', { backend: 'own', url: null }],
    ['set-decision-backend', { modelBackend: 'own', model: '' }],
  ]);
});
