// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { searchCommands } from '@/sync/suggestionCommands';
import { getSuggestions } from './getSuggestions';
import { buildSlashCommands, groupSlashEntries, searchSlashCommands } from './slashCommands';

vi.hoisted(() => Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } }));

const SKILLS = [
  { id: 'haiku', name: 'Haiku', description: 'Seventeen syllables', enabled: true },
  { id: 'hidden', name: 'Hidden', enabled: false },
  { id: 'review', name: 'Code review', description: '', enabled: true },
];
const onSkillSelect = vi.fn();
const act = vi.fn();
const ALL = {
  onStop: act,
  onClear: act,
  onMcp: act,
  onCompact: act,
  onGoal: act,
  onPlan: act,
  onReasoning: act,
  onModel: act,
};
const commandsOf = (entries: readonly { command: string }[]) => entries.map(({ command }) => command);

test('the available actions come first, in their order, then the enabled skills', () => {
  const all = buildSlashCommands({ skills: SKILLS, onSkillSelect, actions: ALL });
  expect(commandsOf(searchSlashCommands(all, ' ')).join(' ')).toBe(
    'model reasoning plan goal compact mcp clear stop haiku review',
  );
  expect(commandsOf(buildSlashCommands({ skills: SKILLS, actions: { onGoal: act } }))).toEqual(['goal']);
  all.at(-1)?.dispatch();
  expect(onSkillSelect).toHaveBeenCalledExactlyOnceWith(SKILLS[2]);
});

test('a filtered menu keeps its groups, and each row has its index in the whole list', () => {
  const all = buildSlashCommands({ skills: SKILLS, onSkillSelect, actions: ALL });
  expect(searchSlashCommands(all, 'model')[0]?.command).toBe('model');
  const groups = groupSlashEntries(searchSlashCommands(all, 'haiku'));
  expect(groups.map(({ group, items }) => [group, items.map(({ index }) => index)])).toEqual([
    ['Skills', [0]],
  ]);
  expect(groupSlashEntries(all).map(({ items }) => items[0]?.index)).toEqual([0, 8]);
});

beforeEach(() => {
  const metadata = { path: '/', host: '', slashCommands: ['help', 'compact', 'review', 'deploy', 'stop'] };
  storage.getState().applySessions([sessionRow({ metadata })]);
});

test('a conversation offers the commands of its agent, except for those that need a terminal', async () => {
  expect(commandsOf(await searchCommands('a', ''))).toEqual(['compact', 'clear', 'deploy', 'stop']);
  expect(await searchCommands('a', 'dep')).toEqual([{ command: 'deploy' }]);
  expect(commandsOf(await searchCommands('unknown', ''))).toEqual(['compact', 'clear']);
  const keys = async (word: string) => (await getSuggestions('a', word)).map(({ key, text }) => [key, text]);
  expect(await keys('/dep')).toEqual([['cmd-deploy', '/deploy']]);
  expect(await keys(':smile')).toEqual([]);
});
