import { expect, test } from 'vitest';
import { en } from '../en';
import { de } from '.';

test.each([
  [de.status.backgroundRunning({ count: 1 }), '1 Hintergrundaufgabe läuft'],
  [de.time.hoursAgo({ count: 0 }), 'vor 0 Stunden'],
  [de.sessionHistory.daysAgo({ count: '1' }), 'vor 1 Tagen'],
  [
    de.settingsArchivedThreads.deleteGroupFailed({ count: 1 }),
    '1 Unterhaltung konnte nicht gelöscht werden.',
  ],
  [de.thread.continuationOlder({ count: 3 }), '3 frühere Teile anzeigen'],
  [
    de.settingsScheduledTasks.scheduleRecurring({
      interval: de.settingsScheduledTasks.days({ count: 1 }),
      anchor: '',
    }),
    'Wiederkehrend: jeden Tag',
  ],
  [
    de.updateBanner.desktopUpdateSubtitle({ version: '' }),
    'Eine neue Desktop-Version ist bereit zur Installation',
  ],
  [de.site.failedWithExitCode({ code: 0 }), 'Fehlgeschlagen (Exit-Code 0)'],
  [de.browser.tabsSuspended({ label: 'News', count: 5 }), 'News wurde im Leerlauf geschlossen (+4)'],
  [de.skills.marketMenuAdd({ name: de.skills.marketNamePlugin }), 'Plugin-Marktplatz hinzufügen'],
  [de.quota.staleFailures({ count: 1, updated: '' }), 'Möglicherweise veraltet (1 Fehlversuch)'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});

test('the sign-in methods and the choice of the cloud region stay in English', () => {
  expect(de.settingsAccount.loginMethods).toBe(en.settingsAccount.loginMethods);
  expect(de.server.regionCn).toBe(en.server.regionCn);
});
