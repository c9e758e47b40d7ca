/*
 * Drives the draft holder against an inbox in memory and a `deliver` that each test may replace.
 * `setUp` keeps the account that is signed in apart from the owner that the holder was opened
 * with, so that the two can differ for a while. Loads and saves run in the background: tests wait
 * for the state to change, or hold a step back with a gate, to fix the order in which things
 * overlap.
 */
import { expect, test, vi } from 'vitest';
import type { DeliverShareRequest } from './deliverShare';
import { createMemoryShareInbox } from './memoryShareInbox';
import type { ShareDraft, ShareTarget } from './shareDraft';
import { createShareDraftHolder } from './shareDraftHolder';

const TARGET: ShareTarget = { machineId: 'm', wobbaId: 'w', sessionId: 's' };
const draft = (id: string, fields: Partial<ShareDraft> = {}): ShareDraft => ({
  id,
  text: id,
  files: [],
  ...fields,
});

type Deliver = (request: DeliverShareRequest) => Promise<ShareTarget | null>;

function setUp(drafts: ShareDraft[], deliver: Deliver = async () => TARGET, hasContainer = true) {
  const inbox = createMemoryShareInbox(drafts);
  let signedIn: string | null = 'ann';
  const holder = createShareDraftHolder({
    inbox: () => (hasContainer ? inbox : null),
    currentOwner: () => signedIn,
    // This check never throws, so a change of account shows only through the owner.
    captureIdentity: () => () => {},
    personaMachineId: () => 'm',
    knownWobba: () => true,
    deliver,
  });
  const loaded = () => vi.waitUntil(() => holder.state.getState().loaded, { interval: 1 });
  return {
    holder,
    inbox,
    shown: () => holder.state.getState().draft,
    error: () => holder.state.getState().error,
    // Parses the container's list directly, without the filter of `readShareDrafts`, so that a
    // test sees the records as they are stored.
    stored: async (owner = 'ann'): Promise<ShareDraft[]> => JSON.parse(await inbox.list(owner)),
    signIn: (owner: string | null) => {
      signedIn = owner;
    },
    // `holder.open` returns before its load has finished, but has reset `loaded` by then, so the
    // wait can't end on an earlier load.
    open: async (id?: string, owner: string | null = 'ann') => {
      signedIn = owner;
      holder.open(owner, id);
      await loaded();
    },
  };
}

function createGate() {
  let open = () => {};
  // The executor runs at once, so `open` already resolves the promise when the gate is returned.
  const opened = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { opened, open };
}

test('the draft asked for shows, else the first, and one without an owner becomes this account’s', async () => {
  const { open, shown, stored } = setUp([draft('a'), draft('b')]);
  await open('b');
  expect(shown()).toEqual(draft('b', { owner: 'ann' }));
  await open('gone');
  expect(shown()?.id).toBe('a');
  // Opening 'b' claimed it, and falling back to 'a' claimed that one too.
  expect((await stored('')).length).toBe(0);
});

test('signed out, nothing is claimed, and another account’s draft is neither shown nor touched', async () => {
  const { open, shown, stored, holder } = setUp([draft('a', { owner: 'ben' }), draft('b')]);
  await open(undefined, null);
  expect(shown()).toEqual(draft('b'));
  await open('a');
  expect(shown()?.id).toBe('b');
  // Puts the foreign draft into the state directly, past the filter of the load, to reach the
  // check that edit, send and discard make themselves.
  holder.state.setState({ draft: draft('a', { owner: 'ben' }) });
  holder.editDraft({ selection: { machineId: 'm', wobbaId: 'w' } });
  expect(await holder.send('w')).toBeNull();
  expect(await holder.discard()).toBe(false);
  expect(await stored('ben')).toEqual([draft('a', { owner: 'ben' })]);
});

test('what is typed stays when the app comes back to the front before it is saved', async () => {
  const { open, shown, holder, inbox } = setUp([draft('a')]);
  await open('a');
  // Read before the edit, so the delayed list below brings back a record without the prompt.
  const json = await inbox.list('ann');
  const listed = createGate();
  inbox.list = async () => {
    await listed.opened;
    return json;
  };
  const reload = holder.reload();
  holder.editDraft({ prompt: 'Read it' });
  listed.open();
  await reload;
  expect(shown()?.prompt).toBe('Read it');
});

test('a question that is being written gives way to no waiting share, and is never stored', async () => {
  const { open, shown, holder, inbox, stored } = setUp([]);
  await open();
  const question = holder.startDraft();
  holder.editDraft({ prompt: 'What is this?' });
  await inbox.save('pdf', '', JSON.stringify(draft('pdf')));
  // The load finds 'pdf', but a local question gives way only to a draft that was requested, so
  // 'pdf' isn't claimed either and keeps no owner.
  await holder.reload();
  expect(shown()).toEqual({ ...question, prompt: 'What is this?' });
  expect(await stored()).toEqual([draft('pdf')]);

  expect(await holder.discard()).toBe(true);
  expect(shown()).toBeNull();
  expect(await stored()).toEqual([draft('pdf')]);
});

test('a question can be sent and given up where there is no container', async () => {
  const deliver = vi.fn<Deliver>(async ({ draft: sent, persist, remove }) => {
    await persist({ ...sent, target: TARGET, phase: 'sent' });
    await remove(sent.id);
    return TARGET;
  });
  const { open, shown, holder } = setUp([], deliver, false);
  await open();
  holder.startDraft();
  holder.editDraft({ prompt: 'What is this?' });
  expect(await holder.send('w')).toBe(TARGET);
  expect(deliver.mock.lastCall?.[0].draft.prompt).toBe('What is this?');
  // The sent question was cleared, so this begins a new one; otherwise the shown draft would be
  // returned.
  holder.startDraft();
  expect(await holder.discard()).toBe(true);
  expect(shown()).toBeNull();
});

test('a persona that was picked on another machine is not looked for on this one', async () => {
  const deliver = vi.fn<Deliver>(async () => TARGET);
  const { open, holder } = setUp([draft('a')], deliver);
  for (const machineId of ['m', 'other']) {
    // A successful send clears the shown draft, but this `deliver` removes nothing, so 'a' can be
    // opened again.
    await open('a');
    holder.editDraft({ selection: { machineId, wobbaId: 'default' } });
    await holder.send();
  }
  // The holder works for machine 'm': a selection on 'other' yields no persona, and `deliver` gets
  // an empty id.
  expect(deliver.mock.calls.map(([{ wobbaId }]) => wobbaId)).toEqual(['default', '']);
});

test('a failed send keeps its target and its reason, and freezes the message', async () => {
  const failing: Deliver = async ({ draft: sent, persist }) => {
    await persist({ ...sent, target: TARGET, phase: 'sending' });
    throw new Error('The disk is full');
  };
  const { open, shown, error, holder } = setUp([draft('a')], failing);
  await open('a');
  holder.editDraft({ prompt: 'Read it' });
  expect(await holder.send('w')).toBeNull();
  // The persisted target has fixed the message, so this edit is ignored.
  holder.editDraft({ prompt: 'Burn it' });
  expect(shown()).toMatchObject({ target: TARGET, prompt: 'Read it', lastError: 'The disk is full' });
  // Opening empties `error`; the reason comes back from the stored `lastError`, whose save the
  // load waits for.
  await open('a');
  expect(error()).toBe('The disk is full');
});

test('a change of account stops a send before its next step, and the new account’s drafts load after it', async () => {
  const uploaded = createGate();
  const sending: Deliver = async ({ draft: sent, persist, checkOwner }) => {
    await persist({ ...sent, target: TARGET, phase: 'sending' });
    await uploaded.opened;
    checkOwner();
    return TARGET;
  };
  const { open, shown, error, holder, stored, signIn } = setUp(
    [draft('a', { owner: 'ann' }), draft('b', { owner: 'ben' })],
    sending,
  );
  await open('a');
  const sent = holder.send('w');
  // Once the target shows, `persist` has saved the record and the send is on its way to the gate.
  await vi.waitUntil(() => shown()?.target, { interval: 1 });
  expect(await holder.discard()).toBe(false);
  signIn('ben');
  // The send still holds the lock, so this load is put off. When the send ends, the changed
  // generation starts it again, and 'ben' gets 'b' because 'a' isn't his.
  holder.open('ben', 'a');
  uploaded.open();
  expect(await sent).toBeNull();
  await vi.waitUntil(() => shown()?.id === 'b', { interval: 1 });
  expect(error()).toBe('');
  expect((await stored('ann'))[0]).toMatchObject({ id: 'a', phase: 'sending' });
});

test('an edit that a change of account overtakes is not saved, and shows no error', async () => {
  const { open, error, holder, stored } = setUp([draft('a', { owner: 'ann' })]);
  await open('a');
  holder.editDraft({ prompt: 'Read it' });
  // The queued save finds another owner and throws, and the holder drops that error because it
  // belongs to the account before.
  await open('a', 'ben');
  expect(error()).toBe('');
  expect(await stored()).toEqual([draft('a', { owner: 'ann' })]);
});
