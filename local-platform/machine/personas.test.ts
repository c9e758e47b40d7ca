/*
 * Checks the personas through the machine's own operations: opening, creating, renaming and
 * deleting them, and listing their threads. Each test starts a machine of its own, which already
 * has the default persona, Clover and Pip, and ends it when done. Two tests start a second machine
 * with the store of the first one, to see what outlasts a restart.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { startTestMachine } from './testMachine';

type Opened = { wobba: { id: string; mainThreadId: string } };

it('begins with a persona in the welcome conversation, which gets a new one when that is deleted', async () => {
  const { onMachine, store, session, end } = await startTestMachine();
  expect((await onMachine<Opened>('wobba-open')).wobba).toMatchObject({
    isDefault: true,
    mainThreadId: 'welcome',
  });
  // With its main conversation gone, the next `wobba-open` has to start another one and link it to
  // the same persona.
  await onMachine('delete-session', { sessionId: 'welcome' });
  const { id, mainThreadId } = (await onMachine<Opened>('wobba-open')).wobba;
  expect((await session(mainThreadId)).metadata.wobbaId).toBe(id);

  const restarted = await startTestMachine({ store });
  // The arrays must match in length too, so this also shows that the restart seeds no persona
  // twice and keeps the new main conversation.
  expect(await restarted.onMachine('wobba-list')).toMatchObject({
    wobbas: [{ id, mainThreadId }, { name: 'Clover' }, { name: 'Pip' }],
  });
  await Promise.all([end(), restarted.end()]);
});

it('lists a thread under its own persona, with what it is doing', async () => {
  const { onMachine, idle, end } = await startTestMachine();
  const xena = { name: 'Xena', color: '#FF9500', memoryMode: 'shared' };
  const wobbaId = (await onMachine<Opened>('wobba-create', xena)).wobba.id;
  await expect(onMachine('wobba-create', xena)).rejects.toThrow('taken');

  const task = { wobbaId, projectDir: '~', firstMessage: 'Hello' };
  const { threadId } = await onMachine<{ threadId: string }>('wobba-task-create', task);
  expect(await onMachine('wobba-threads', { wobbaId })).toMatchObject({
    threads: [{ threadId, status: 'running' }],
  });
  // The status is `running` until the turn is over, so the check for `done` has to wait for it.
  await idle(threadId);
  expect(await onMachine('wobba-threads', { wobbaId })).toMatchObject({ threads: [{ status: 'done' }] });
  const fork = await onMachine<{ thread: { id: string } }>('create-fork-thread', {
    parentThreadId: threadId,
  });
  const { threads } = await onMachine<{ threads: { threadId: string }[] }>('wobba-threads', { wobbaId });
  // A fork belongs to the persona of its parent, not to the default one, whose list stays empty.
  expect(threads.map((thread) => thread.threadId)).toEqual([threadId, fork.thread.id]);
  expect(await onMachine('wobba-threads', { wobbaId: 'default' })).toMatchObject({ threads: [] });
  await end();
});

it('has personas with finished threads, the pinned ones first, and with folders in which they have worked', async () => {
  const { onMachine, folder, end } = await startTestMachine();
  // Four entries mean that Clover's two main conversations aren't listed as threads. The touched
  // folder comes from the one edit in `clover-main`.
  expect(await onMachine('wobba-threads', { wobbaId: 'clover' })).toMatchObject({
    threads: [
      { status: 'done' },
      { status: 'failed' },
      { status: 'done' },
      { status: 'stopped', workdirExists: false },
    ],
    touchedWorkspaces: [
      { repoRoot: join(folder, 'recipe-book'), lastFile: 'beans.md', touchCount: 1, exists: true },
    ],
  });
  // The pinned thread moves from the last place to the first, and the other three keep their
  // order.
  await onMachine('set-session-pinned', { sessionId: 'clover-shed', pinned: true });
  expect(await onMachine('wobba-threads', { wobbaId: 'clover' })).toMatchObject({
    threads: [{ threadId: 'clover-shed' }, { status: 'done' }, { status: 'failed' }, { status: 'done' }],
  });
  await end();
});

it('renames and deletes a persona, and keeps the default one', async () => {
  const { onMachine, session, waitForEvent, store, end } = await startTestMachine();
  await expect(onMachine('wobba-update', { wobbaId: 'pip', name: 'Clover' })).rejects.toThrow('taken');
  expect(await onMachine('wobba-update', { wobbaId: 'pip', name: 'Pippa' })).toMatchObject({
    wobba: { name: 'Pippa', color: '#FF9500' },
  });
  await expect(onMachine('wobba-delete', { wobbaId: 'default' })).rejects.toThrow('wobba_delete_default');
  await onMachine('wobba-delete', { wobbaId: 'pip' });
  // The conversation is archived rather than removed, so it can still be read after the event.
  await waitForEvent('wobba-updated', ({ deleted }) => deleted === true);
  expect((await session('pip-main')).projection.visibility.archived).toBe(true);
  await end();

  // Pip stays deleted, because the store remembers that the seeding has run.
  const restarted = await startTestMachine({ store });
  expect(await restarted.onMachine('wobba-list')).toMatchObject({
    wobbas: [{ name: 'Wobba' }, { name: 'Clover' }],
  });
  await restarted.end();
});
