/*
 * Checks which actions are offered, listed in the key order of the returned object.
 */
import { expect, test } from 'vitest';
import { conversationLifecycleActions } from './lifecycleActions';

const idle = { isWobbaMain: false, renamable: true, connected: false, active: false };

// An active conversation that isn't connected can be neither archived nor deleted; a persona's
// main thread offers nothing, even when connected.
test.each([
  [idle, ['rename', 'pin', 'delete']],
  [{ ...idle, renamable: false, active: true }, ['pin']],
  [{ ...idle, connected: true }, ['rename', 'pin', 'archive']],
  [{ ...idle, connected: true, isWobbaMain: true }, []],
])('%j offers %j', (conversation, offered) => {
  const actions = Object.entries(conversationLifecycleActions(conversation));
  expect(actions.flatMap(([action, isOffered]) => (isOffered ? action : []))).toEqual(offered);
});
