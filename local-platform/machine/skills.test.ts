/*
 * Follows skills through manual edits, a refused and a forced update, an override of a built-in
 * skill and its deletion. It works on real files in a temporary folder, with a store in memory,
 * and its steps build on each other.
 */
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { HostPlugins } from './hostPlugins';
import { Skills } from './skills';
import { memoryStore } from './testMachine';

const home = mkdtempSync(join(tmpdir(), 'skills-'));
afterEach(() => rmSync(home, { recursive: true }));

it('an update asks before it replaces manual changes, and backs them up', () => {
  const store = memoryStore();
  // The clock stands at 1, so backup names depend on the skill id alone.
  const skills = new Skills(store, new HostPlugins(store), () => 1, home);
  const root = join(home, 'skills');
  skills.disturb();
  expect(skills.find('haiku')).toMatchObject({ modifiedLocally: true, version: '1.0.0' });
  expect(skills.list().loadErrors).toMatchObject([{ name: 'half-written' }]);
  // Without the replace flag, the edited file must stay untouched.
  expect(() => skills.install('haiku', false)).toThrow('modified locally');
  skills.install('haiku', true);
  expect(skills.find('haiku')).toMatchObject({ modifiedLocally: false, version: '1.1.0' });

  skills.install('review', false);
  expect(skills.find('review')).toMatchObject({ source: 'user', overridesBuiltin: true });
  skills.delete('review');
  expect(skills.find('review').source).toBe('builtin');
  // One backup from the forced update of haiku, one from deleting review.
  expect(readdirSync(join(root, '.backup'))).toHaveLength(2);

  // A front matter repairs the skill, and the next find reads it from disk.
  writeFileSync(join(root, 'half-written/SKILL.md'), '---\nname: Snails\n---\n\nCount: all of them.\n');
  expect(skills.find('half-written')).toMatchObject({ name: 'Snails', instructions: 'Count: all of them.' });
});
