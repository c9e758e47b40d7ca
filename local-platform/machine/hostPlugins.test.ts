import { expect, it } from 'vitest';
import { archiveOf, checksumOf, PUBLISHED_PLUGINS } from '../server/publishedPlugins';
import { HostPlugins } from './hostPlugins';
import { memoryStore } from './testMachine';

it('runs only what has the announced checksum, and keeps it over a restart', () => {
  const [published] = PUBLISHED_PLUGINS;
  if (!published) throw new Error('Nothing is published');
  const { id, version } = published;
  const store = memoryStore();
  const plugins = new HostPlugins(store);
  const archive = archiveOf(published);
  const forged = Buffer.from(archive.replace('/settings', '/other'));
  expect(() => plugins.install(id, forged, checksumOf(published))).toThrow('damaged');
  expect(() => plugins.find(id)).toThrow();
  expect(plugins.call(id, 'schedule', {})).toBeUndefined();

  plugins.install(id, Buffer.from(archive), checksumOf(published));
  const restarted = new HostPlugins(store);
  expect(restarted.find(id)).toMatchObject({
    installedVersion: version,
    enabled: true,
    status: 'needs_config',
  });
  expect(restarted.call(id, 'schedule', {})).toEqual({ data: { inAppRoute: '/settings/scheduled-tasks' } });
  expect(restarted.call(id, 'toString', {})).toBeUndefined();
  restarted.change(id, { enabled: false });
  expect(restarted.call(id, 'schedule', {})).toBeUndefined();
  restarted.uninstall(id);
  expect(() => restarted.find(id)).toThrow();
});

it('an upgrade leaves a plugin off that was off', () => {
  const guard = PUBLISHED_PLUGINS.find(({ id }) => id === 'frost-guard');
  if (!guard) throw new Error('There is no such plugin');
  const plugins = new HostPlugins(memoryStore());
  expect(plugins.find(guard.id)).toMatchObject({ installedVersion: '1.0.0', enabled: false });
  plugins.install(guard.id, Buffer.from(archiveOf(guard)), checksumOf(guard));
  expect(plugins.find(guard.id)).toMatchObject({ installedVersion: guard.version, enabled: false });
});
