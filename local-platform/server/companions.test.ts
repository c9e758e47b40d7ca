import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestPlatform, type TestPlatform } from './testPlatform';

let running: TestPlatform;

beforeAll(async () => {
  running = await startTestPlatform();
});
afterAll(() => running.end());

test('a device shows a code until an account pairs it, and a new one once it is unpaired', async () => {
  const call = async (method: string, path: string, body?: unknown) =>
    running.request(method, `/v1/companion/${path}`, body);
  const { url } = await fetch(`${running.platform.url}/companion`);
  const shown = async () => /<h1>(.*?)<\/h1>/.exec(await (await fetch(url)).text())?.[1] ?? '';

  const code = (await shown()).replace(' ', '');
  expect((await call('POST', 'pairing/approve', { code })).body).toMatchObject({ name: 'Brooch' });
  expect((await call('POST', 'pairing/approve', { code })).status).toBe(404);
  expect(await shown()).toBe('Paired');

  await running.platform.restart();
  expect(await shown()).toBe('Paired');
  const { devices } = (await call('GET', 'devices')).body as {
    devices: { id: string; lastSeenAt: number }[];
  };
  expect(devices).toMatchObject([{ kind: 'brooch', lastSeenAt: expect.any(Number) }]);
  const path = `devices/${devices[0]?.id}`;
  expect((await call('DELETE', path)).status).toBe(200);
  expect((await call('DELETE', path)).status).toBe(404);
  expect(await shown()).toMatch(/^\d{3} \d{3}$/);
});
