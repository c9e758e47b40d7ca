/*
 * Runs one idea through a test machine, from the agent's proposal to the accepted work item, and
 * checks that a repeated decision is refused.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startTestMachine } from '../testMachine';
import type { Idea } from './ideas';

test("an idea can be accepted once, and then becomes an item of the persona's work", async () => {
  const { send, idle, onMachine, end } = await startTestMachine();
  onTestFinished(end);
  await send('welcome', 'have an idea');
  await idle('welcome');
  const { ideas } = await onMachine<{ ideas: Idea[] }>('idea-list', { ownerId: 'default' });
  const decide = { ownerId: 'default', ideaId: ideas[0]?.id, expectedRevision: 1, decision: 'accepted' };
  await onMachine('idea-decide', decide);
  // The first decision raised the revision from 1 to 2, so the same request no longer matches.
  await expect(onMachine('idea-decide', decide)).rejects.toThrow('This idea has changed since');
  const plan = await onMachine<{ items: { title: string }[] }>('wobba-work-items', { wobbaId: 'default' });
  expect(plan.items.map(({ title }) => title)).toContain('Draw a map of the garden');
});
