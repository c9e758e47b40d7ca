import { expect, test, vi } from 'vitest';
import { storeSessions } from '@/sync/personas/personas.fixture';
import { buildPaletteCommands } from './paletteCommands';
import { filterPaletteCommands } from './paletteFilter';

vi.mock('expo-router', () => ({}));
vi.mock('@/modal', () => ({}));
vi.mock('@/hooks/useDeviceClass', () => ({}));
vi.mock('@/components/conversation/start/quickCreateSession', () => ({}));

const named = (name: string) => ({ id: name, metadata: { name, path: '/work/shop', host: 'desk' } });
const sessions = storeSessions(
  { ...named('Busy agent'), updatedAt: 9, lastUserMessageAt: 1 },
  { id: 'abcdefgh', metadata: null, updatedAt: 8 },
  { ...named('新对话'), lastUserMessageAt: 7 },
  ...['C', 'B', 'A', 'Oldest'].map((name, index) => ({ ...named(name), lastUserMessageAt: 6 - index })),
);

function shown(query: string, signedIn = true) {
  const app = { sessions: sessions.values(), signedIn, openSession: () => {}, logout: async () => {} };
  return filterPaletteCommands(buildPaletteCommands(app), query).map(
    ({ title, commands }) => `${title}: ${commands.map((command) => command.title).join(', ')}`,
  );
}

test('without a query it offers the five conversations in which the user wrote last', () => {
  expect(shown('  ', false)).toEqual([
    'Sessions: New Session, View All Sessions',
    'Navigation: Settings',
    'Recent Sessions: Session abcdef, New Chat, C, B, A',
  ]);
});

test.each([
  ['ACCOUNT', ['Navigation: Account', 'System: Logout']],
  [' out', ['System: Logout']],
  [' logout', []],
])('"%s" is looked for in titles and subtitles, as it was typed', (query, groups) => {
  expect(shown(query)).toEqual(groups);
});
