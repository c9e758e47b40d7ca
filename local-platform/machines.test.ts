import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type LocalPlatform, startLocalPlatform } from './index';

let folder: string;
let platform: LocalPlatform;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'machines-'));
  platform = await startLocalPlatform({ folder });
});
afterAll(async () => {
  await platform.close();
  await rm(folder, { recursive: true, maxRetries: 10 });
});

async function post(path: string, body: object, token?: string) {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  return (await fetch(platform.url + path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
}

async function rows(token?: string) {
  const { accessToken } = token ? { accessToken: token } : await post('/v1/auth/login', platform.account);
  const listed = await fetch(`${platform.url}/v1/machines`, {
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  return listed.json();
}

it("keeps the laptop's state and conversations over restarts", async () => {
  expect(await rows()).toMatchObject([{ id: platform.machine.id, active: true }]);

  const words = { id: 'm', text: 'turn the laptop on' };
  await platform.machine.call({ scope: 'welcome', method: 'queue-message', params: words });
  await vi.waitFor(async () => expect(await rows()).toHaveLength(2), 10_000);
  const laptop = await platform.switchLaptop(true);
  const { id } = laptop;
  expect(await rows()).toMatchObject([{ id: platform.machine.id }, { id, active: true }]);
  await laptop.call({ scope: id, method: 'delete-session', params: { sessionId: 'juniper-captions' } });

  await platform.switchLaptop(false);
  await platform.restart();
  expect(await rows()).toMatchObject([{ active: true }, { id, active: false }]);

  const again = await platform.switchLaptop(true);
  expect(await rows()).toMatchObject([{ active: true }, { id, active: true }]);
  expect([again.ownsSession('juniper-main'), again.ownsSession('juniper-captions')]).toEqual([true, false]);
}, 20_000);

it('shows a new account only its own computers, also after a restart', async () => {
  const { accessToken } = await post('/v1/auth/register', {
    email: 'new@example.org',
    password: 'long enough',
  });
  expect(await rows(accessToken)).toEqual([]);
  const before = await rows();

  await post('/v1/connected-computers', {}, accessToken);
  await platform.restart();
  const [computer, ...others] = await rows(accessToken);
  expect([JSON.parse(computer.metadata).host, others]).toEqual(['home-computer', []]);
  expect((await rows()).map(({ id }: { id: string }) => id)).toEqual(
    before.map(({ id }: { id: string }) => id),
  );
}, 20_000);
