import { afterEach, expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { backendControls, saveDecisionEndpoint } from './decisionBackend';
import { parseCatalogue, replaceCatalogue } from './managedCatalogue';
import { EMPTY_VIDEO_BACKEND, saveVideoBackend } from './videoBackend';

const ask = vi.spyOn(apiSocket, 'machineRPC');
const asked = () => ask.mock.calls.map(([, method, params]) => [method, params]);
afterEach(() => void ask.mockReset());

test.each([
  [{ kind: 'managed' }, []],
  [{ kind: 'byok', endpointConfigurable: true }, ['key']],
  [{ kind: 'custom' }, ['endpoint', 'key']],
  [{ kind: 'custom', acceptsKey: false }, ['endpoint']],
  [{ kind: 'self-hosted' }, ['endpoint']],
  [{ kind: 'self-hosted', endpointConfigurable: false, acceptsKey: true }, ['key']],
])('of the decision backend %j the user may set %j', (backend, offered) => {
  const controls = backendControls(backend);
  expect([controls.endpoint && 'endpoint', controls.key && 'key'].filter(Boolean)).toEqual(offered);
});

test('the model of a decision backend is set only once its endpoint is', async () => {
  ask.mockResolvedValueOnce({ success: false, error: 'No.' }).mockResolvedValue({ success: true });
  expect(await saveDecisionEndpoint('m', 'own', { url: 'x', model: 'y' })).toMatchObject({ error: 'No.' });
  await saveDecisionEndpoint('m', 'own', { url: ' ', model: ' ' });
  expect(asked()).toEqual([
    ['set-decision-endpoint', { backend: 'own', url: 'x' }],
    ['set-decision-endpoint', { backend: 'own', url: null }],
    ['set-decision-backend', { modelBackend: 'own', model: '' }],
  ]);
});

test('each save of a video backend adds one, and an unreadable duration is left to the machine', async () => {
  ask.mockResolvedValue({ success: true });
  const credential = 'secret://vault/video';
  await saveVideoBackend('m', { ...EMPTY_VIDEO_BACKEND, credential, model: 'wan' });
  await saveVideoBackend('m', { ...EMPTY_VIDEO_BACKEND, credential, duration: 'long' });
  const [first, second] = asked().map(([, backend]) => backend);
  expect(first).toMatchObject({
    name: 'wan',
    credentialRef: credential,
    defaultSpec: { durationSeconds: 0 },
  });
  expect(second).toMatchObject({ defaultSpec: { durationSeconds: null }, capability: 'videoGeneration' });
  expect(first).not.toHaveProperty('id', Object(second).id);
});

test('a catalogue must be a list, and shows as the machine holds it afterwards', async () => {
  expect(() => parseCatalogue('{}')).toThrow('must be a JSON array');
  expect(() => parseCatalogue('[')).toThrow(SyntaxError);
  ask
    .mockResolvedValueOnce({ success: true })
    .mockResolvedValueOnce({ success: true, models: [{ id: 'a' }] });
  expect(await replaceCatalogue('m', parseCatalogue('[]'))).toBe('[\n  {\n    "id": "a"\n  }\n]');
  ask.mockResolvedValueOnce({ success: true }).mockResolvedValueOnce({ success: false });
  await expect(replaceCatalogue('m', null)).rejects.toThrow('Could not read back');
  expect(asked()[0]).toEqual(['set-model-config', { models: [] }]);
  expect(asked()[2]).toEqual(['reset-model-config', {}]);
});
