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

async function rows() {
  const { email, password } = platform.account;
  const signedIn = await fetch(`${platform.url}/v1/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, password }),
  });
  const { accessToken } = await signedIn.json();
  const listed = await fetch(`${platform.url}/v1/machines`, {
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  return listed.json();
}

it('keeps the laptop through restarts as it was left, with conversations of its own', async () => {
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
