import { expect, test } from 'vitest';
import {
  type DiscoveredRow,
  discoveredRows,
  modelsOfGroup,
  NO_DISCOVERY,
  tickModels,
  toggleGroup,
} from './discoveredModels';

const group = (id: string) => ({ id, auto: false, description: '', modelCount: 2 });
const discovery = {
  ...NO_DISCOVERY,
  models: [
    { id: 'x-1', name: 'Oak', groups: ['cheap', 'fast'] },
    { id: 'x-2', name: 'Elm', groups: ['cheap'] },
    { id: 'x-3', name: 'Ash', groups: [] },
  ],
  groups: [group('cheap'), group('fast')],
};
const shown = (rows: readonly DiscoveredRow[]) =>
  rows.map((row) => (row.kind === 'group' ? `${row.id} ${row.tickedCount}` : row.model.name));

test('a group shows its models when it is expanded', () => {
  expect(shown(discoveredRows(discovery))).toEqual(['cheap 0', 'fast 0']);
  const ticked = tickModels(discovery, ['x-1'], true);
  const open = toggleGroup(ticked, 'cheap');
  expect(shown(discoveredRows(open))).toEqual(['cheap 1', 'Oak', 'Elm', 'fast 1']);
  expect(shown(discoveredRows(toggleGroup(open, 'cheap')))).toEqual(['cheap 1', 'fast 1']);
});

test('a search finds models in collapsed groups by name and id', () => {
  expect(shown(discoveredRows({ ...discovery, search: ' ELM x-2 ' }))).toEqual(['cheap 0', 'Elm']);
  expect(shown(discoveredRows({ ...discovery, groups: [], search: 'x-' }))).toEqual(['Oak', 'Elm', 'Ash']);
  expect(modelsOfGroup({ ...discovery, search: 'elm' }, 'cheap')).toHaveLength(2);
});
