import { expect, test } from 'vitest';
import { EMPTY_DRAFT, finishedDraft, withName } from './agentDraft';

test.each([
  ['Code Reviewer', 'code-reviewer'],
  ['  Tidy -- up! ', 'tidy-up'],
  ['代码 审查！', '代码-审查'],
  ['!?', ''],
])('the name %j gives the id %j', (name, id) => {
  expect(withName(EMPTY_DRAFT, name).id).toBe(id);
});

test('the id follows the name as it is typed, until the user writes an id', () => {
  const typed = withName(withName(withName(EMPTY_DRAFT, 'Code'), 'Code '), 'Code R');
  expect(typed.id).toBe('code-r');
  expect(withName({ ...typed, id: 'mine' }, 'Reader')).toMatchObject({ name: 'Reader', id: 'mine' });
});

test('only a draft with an id and a name is finished', () => {
  expect(finishedDraft({ ...EMPTY_DRAFT, name: '!', id: ' ' })).toBeNull();
  expect(finishedDraft({ ...EMPTY_DRAFT, name: ' A ', id: ' a ', description: ' x ' })).toEqual({
    id: 'a',
    name: 'A',
    description: 'x',
    scope: 'workspace',
  });
});
