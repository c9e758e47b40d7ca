/*
 * Checks that installed plugins live entirely in the record store: a second HostPlugins over the
 * same memoryStore finds the archive, the switch and the kept data that the first one wrote. Each
 * test takes a published plugin, packs it with archiveOf and installs it with the digest from
 * checksumOf. Between them they then drive call, page, change and uninstall, and compare what find
 * reports.
 */
import { expect, it } from 'vitest';
import { archiveOf, checksumOf, PUBLISHED_PLUGINS } from '../server/publishedPlugins';
import { HostPlugins } from './hostPlugins';
import { memoryStore } from './testMachine';

it('installs only an archive with the announced checksum, and keeps it over a restart', () => {
  const [published] = PUBLISHED_PLUGINS;
  if (!published) throw new Error('Nothing is published');
  const { id, version } = published;
  const store = memoryStore();
  const plugins = new HostPlugins(store);
  const archive = archiveOf(published);
  // Only a route differs. The id and the shape of the archive stay as they were, so the checksum
  // is what has to refuse it.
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
  // Plain objects inherit toString, but only methods that the archive defines itself may be
  // called.
  expect(restarted.call(id, 'toString', {})).toBeUndefined();
  restarted.change(id, { enabled: false });
  expect(restarted.call(id, 'schedule', {})).toBeUndefined();
  restarted.uninstall(id);
  expect(() => restarted.find(id)).toThrow();
});

it('a plugin that is turned off stays off after an upgrade', () => {
  const guard = PUBLISHED_PLUGINS.find(({ id }) => id === 'frost-guard');
  if (!guard) throw new Error('There is no such plugin');
  const plugins = new HostPlugins(memoryStore());
  // Nothing is stored yet, so both values come from the built-in entry. install writes no enabled
  // value, which is why it is still false after the upgrade.
  expect(plugins.find(guard.id)).toMatchObject({ installedVersion: '1.0.0', enabled: false });
  plugins.install(guard.id, Buffer.from(archiveOf(guard)), checksumOf(guard));
  expect(plugins.find(guard.id)).toMatchObject({ installedVersion: guard.version, enabled: false });
});

it('a plugin keeps its data, and shows its pages only while it is turned on', () => {
  const journal = PUBLISHED_PLUGINS.find(({ id }) => id === 'garden-journal');
  if (!journal) throw new Error('There is no such plugin');
  const store = memoryStore();
  const plugins = new HostPlugins(store);
  plugins.install(journal.id, Buffer.from(archiveOf(journal)), checksumOf(journal));
  plugins.call(journal.id, 'keep', { message_id: 'm', content: 'Sow\nbeans.' });
  expect(new HostPlugins(store).call(journal.id, 'read', {})).toEqual({
    data: { say: 'From the journal:\n\n> Sow\n> beans.' },
  });
  expect(plugins.page(journal.id, 'index')).toContain('<main>');
  plugins.change(journal.id, { enabled: false });
  expect(plugins.page(journal.id, 'index')).toBeUndefined();
});
