import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { rpcCall } from '@/rpc/client';
import { createIdeaList } from './ideaList';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));

let machine: ReturnType<typeof manualCalls<Parameters<typeof rpcCall>, unknown>>;
beforeEach(() => {
  machine = manualCalls();
  vi.mocked(rpcCall).mockImplementation(machine.call);
});

const idea = (id: string, status = 'proposed') => ({ id, ownerId: 'w', revision: 1, title: id, status });

async function loadedList() {
  const beforeLeave = vi.fn();
  const list = createIdeaList('w', 'local', beforeLeave);
  void list.load();
  await machine.answer(0, { success: true, ideas: [idea('a'), idea('b'), idea('old', 'rejected')] });
  const statuses = () => list.store.getState().ideas.map(({ status }) => status);
  return { list, beforeLeave, statuses };
}

test('the list changes once the machine has answered, and one decision is made at a time', async () => {
  const { list, beforeLeave, statuses } = await loadedList();
  const accepting = list.decide('a', 'accepted');
  expect(await list.decide('b', 'rejected')).toBeNull();
  void list.load();
  expect(machine.calls).toHaveLength(2);
  expect(statuses()).toEqual(['proposed', 'proposed', 'rejected']);

  await machine.answer(1, { success: true, idea: idea('a', 'accepted') });
  expect(await accepting).toMatchObject({ status: 'accepted' });
  expect(statuses()).toEqual(['accepted', 'proposed', 'rejected']);
  expect(beforeLeave).toHaveBeenCalledOnce();
  expect(await list.decide('old', 'accepted')).toBeNull();
  expect(machine.calls).toHaveLength(2);
});

test('a refused decision does not change the idea, and loading again clears the failure', async () => {
  const { list, statuses } = await loadedList();
  const deciding = list.decide('a', 'rejected');
  await machine.answer(1, { success: false, error: 'It has changed' });
  expect(await deciding).toBeNull();
  expect(list.store.getState()).toMatchObject({ error: new Error('It has changed'), saving: null });
  expect(statuses()).toEqual(['proposed', 'proposed', 'rejected']);

  void list.load();
  expect(await list.decide('a', 'rejected')).toBeNull();
  await machine.answer(2, { success: true, ideas: [idea('a')] });
  expect(list.store.getState()).toMatchObject({ error: null, loading: false });
});

test('after the list was closed it no longer changes, but an accepted idea is still reported', async () => {
  const { list, beforeLeave, statuses } = await loadedList();
  const deciding = list.decide('a', 'accepted');
  list.stop();
  await machine.answer(1, { success: true, idea: idea('a', 'accepted') });
  expect(await deciding).toMatchObject({ status: 'accepted' });
  expect(beforeLeave).not.toHaveBeenCalled();

  void list.load();
  list.stop();
  void list.load();
  await machine.answer(3, { success: true, ideas: [idea('new', 'deferred')] });
  await machine.fail(2, new Error('too late'));
  expect(statuses()).toEqual(['deferred']);
  expect(list.store.getState().error).toBeNull();
});
