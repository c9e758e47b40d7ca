import { expect, test } from 'vitest';
import { getThreadSurfaceKind, getThreadVisibility } from './threadSurface';

const thread = { active: true, metadata: null };
const flavored = (flavor: string) => ({ ...thread, metadata: { path: '/', host: 'mac', flavor } });

test.each([
  [{ ...flavored('task'), projection: { surface: { kind: 'side_chat' } } }, 'side_chat'],
  [{ ...flavored(' Task '), source: 'scheduled-task' }, 'task_thread'],
  [{ ...flavored('agent_profile'), source: 'scheduled-task' }, 'chat'],
  [flavored('scheduled-task'), 'scheduled_thread'],
  [{ ...thread, source: 'scheduled-task', ownerSessionId: 'owner' }, 'scheduled_thread'],
  [{ ...thread, ownerSessionId: 'owner' }, 'subagent_transcript'],
  [thread, 'chat'],
])('%o is a %s', (session, kind) => {
  expect(getThreadSurfaceKind(session)).toBe(kind);
});

test('a machine decides where a thread is listed; else its kind does, and a kind of its own is listed nowhere', () => {
  const visibility = {
    showInHistory: false,
    showInWorkItems: true,
    showInBackgroundRuns: false,
    archived: false,
    ephemeral: true,
  };
  expect(getThreadVisibility({ ...thread, projection: { visibility } })).toBe(visibility);
  expect(getThreadVisibility({ ...thread, active: false })).toMatchObject({
    showInHistory: true,
    archived: true,
  });
  const unknownKind = { ...thread, projection: { surface: { kind: 'toString' } } };
  expect(getThreadVisibility(unknownKind)).toMatchObject({ showInHistory: false, archived: false });
});
