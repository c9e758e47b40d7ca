/*
 * Decides two seeded proposals on one machine, then starts a second machine on the same store and
 * asks it for the results. The answers can come only from stored records, so decisions must
 * outlive the machine that took them.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { startTestMachine } from '../testMachine';

it('changes with what the user accepts and says, and is the same after a restart', async () => {
  const { onMachine, folder, store, end } = await startTestMachine();
  const place = { project_dir: join(folder, 'garden-planner'), scope: 'private' };
  const askOf = (machine: typeof onMachine) => async (method: string, params: object) =>
    (await machine<{ data: unknown }>('plugin-rpc', { pluginId: 'norvo.memory', method, params })).data;
  const ask = askOf(onMachine);

  await ask('dream_proposal_decide', { ...place, id: 'project-1', decision: 'accept' });
  await ask('dream_proposal_decide', { ...place, id: 'project-2', decision: 'reject' });
  // The first accept left this proposal 'accepted', so `decide` throws instead of changing the
  // pages twice.
  await expect(
    ask('dream_proposal_decide', { ...place, id: 'project-1', decision: 'accept' }),
  ).rejects.toThrow();
  await end();

  const restarted = await startTestMachine({ store });
  const again = askOf(restarted.onMachine);
  expect(await again('dream_proposals', { ...place, status: 'pending' })).toEqual({ proposals: [] });
  expect(await again('read', { ...place, file_path: 'project/old-plan.md' })).toBeNull();
  expect(await again('read', { ...place, file_path: 'feedback/watering.md' })).toBeNull();
  // Case and word order don't matter: the Tomatoes page says "most water". `toMatchObject` also
  // compares array lengths, so a second hit would fail here.
  expect(await again('search', { query: 'WATER most', limit: 5 })).toMatchObject({
    results: [{ title: 'Tomatoes' }],
  });
  await restarted.end();
});
