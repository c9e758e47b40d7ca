/*
 * Checks what the ports do while the engine hasn't loaded, and that they are connected in one
 * place. The first test calls two ports, looks at the store and the stored settings at once, and
 * then waits until both calls have reached the mocked engine. The second searches the source text
 * and runs none of it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { engine } from '@/sync/engine/lazySync';
import { loadPendingSettings } from '@/sync/settings/persistence';
import { enginePort } from '@/sync/store/enginePort';
import { storage } from '@/sync/store/storage';
import { installPorts } from './installPorts';

const sync = vi.hoisted(() => ({ applySettings: vi.fn(), invalidatePendingQueue: vi.fn() }));
vi.mock('@/sync/sync', () => ({ sync }));

test('calls to the engine wait until it has loaded, and a changed setting is applied and stored at once', async () => {
  installPorts();
  enginePort.invalidatePendingQueue('s1');
  enginePort.applySettings({ analyticsOptOut: true });
  // Nothing has been awaited so far, so the two expectations below can be met only by the local
  // path of applySettings.
  expect(engine.loaded()).toBeNull();
  expect(storage.getState().settings.analyticsOptOut).toBe(true);
  expect(loadPendingSettings()).toEqual({ analyticsOptOut: true });

  await vi.waitFor(() =>
    expect(sync.applySettings).toHaveBeenCalledExactlyOnceWith({ analyticsOptOut: true }),
  );
  expect(sync.invalidatePendingQueue).toHaveBeenCalledExactlyOnceWith('s1');
});

test('no other module installs a port, which would not work until that module has loaded', () => {
  // Three levels above this folder is src.
  const root = join(__dirname, '../../..');
  // The lookbehinds leave out tests, fixtures and the declarations of the install functions. The
  // pattern also needs a character between "install" and "Port", so a call of installPorts itself
  // doesn't count.
  const installers = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test|\.fixture)\.tsx?$/.test(file))
    .filter((file) => /(?<!function )\binstall\w+Ports?\(/.test(readFileSync(join(root, file), 'utf8')));
  expect(installers).toEqual([join('components/shell/boot/installPorts.ts')]);
});
