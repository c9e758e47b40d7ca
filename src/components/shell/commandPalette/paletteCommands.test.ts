/*
 * Checks which commands the palette offers, how a query narrows them and what a failed new session
 * shows. The commands come from the real `buildPaletteCommands` and pass through the real filter,
 * while navigation, dialogs and session creation are replaced. All tests share one set of stored
 * sessions.
 */
import { expect, test, vi } from 'vitest';
import { Modal } from '@/modal';
import { storeSessions } from '@/sync/personas/personas.fixture';
import { quickCreateSession } from '../home/quickCreateSession';
import { buildPaletteCommands } from './paletteCommands';
import { filterPaletteCommands } from './paletteFilter';

// An empty module is enough, because the commands read the router only inside actions that no test
// here runs.
vi.mock('expo-router', () => ({}));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));
vi.mock('@/hooks/useDeviceClass', () => ({}));
vi.mock('../home/quickCreateSession', () => ({ quickCreateSession: vi.fn() }));

const named = (name: string) => ({ id: name, metadata: { name, path: '/work/shop', host: 'desk' } });
/**
 * Sorted by last user message, or by update where there is none, the times are 8, 7, 6, 5, 4, 3
 * and 1. The busy agent comes last despite its update at 9.
 */
const sessions = storeSessions(
  { ...named('Busy agent'), updatedAt: 9, lastUserMessageAt: 1 },
  { id: 'abcdefgh', metadata: null, updatedAt: 8 },
  { ...named('新对话'), lastUserMessageAt: 7 },
  ...['C', 'B', 'A', 'Oldest'].map((name, index) => ({ ...named(name), lastUserMessageAt: 6 - index })),
);

/**
 * Each call takes a new iterator from `values()`, since an iterator can be read only once.
 */
const commandsOf = (signedIn: boolean) =>
  buildPaletteCommands({
    sessions: sessions.values(),
    signedIn,
    openSession: () => {},
    logout: async () => {},
  });

function shown(query: string, signedIn = true) {
  return filterPaletteCommands(commandsOf(signedIn), query).map(
    ({ title, commands }) => `${title}: ${commands.map((command) => command.title).join(', ')}`,
  );
}

test("without a query, the palette offers the five conversations with the user's latest messages", () => {
  expect(shown('  ', false)).toEqual([
    'Sessions: New Session, View All Sessions',
    'Navigation: Settings',
    'Recent Sessions: Session abcdef, New Chat, C, B, A',
  ]);
});

// Logout matches `ACCOUNT` and ` out` through its subtitle. The blank in ` logout` counts, so the
// title "Logout" doesn't match.
test.each([
  ['ACCOUNT', ['Navigation: Account', 'System: Logout']],
  [' out', ['System: Logout']],
  [' logout', []],
])('"%s" is searched for in titles and subtitles, exactly as typed', (query, groups) => {
  expect(shown(query)).toEqual(groups);
});

// The cancelled attempt comes first, so that the single alert at the end can only stem from the
// failed one.
test('a failed new session shows its error, and a cancelled one shows nothing', async () => {
  const start = commandsOf(true).find(({ id }) => id === 'new-session');
  vi.mocked(quickCreateSession).mockResolvedValueOnce({ ok: false, cancelled: true, error: 'Cancelled' });
  await start?.action();
  expect(Modal.alert).not.toHaveBeenCalled();
  vi.mocked(quickCreateSession).mockResolvedValueOnce({ ok: false, error: 'Disk full' });
  await start?.action();
  expect(Modal.alert).toHaveBeenCalledExactlyOnceWith('Error', 'Disk full');
});
