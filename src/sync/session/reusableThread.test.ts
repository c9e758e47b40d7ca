/*
 * Puts one machine and a handful of conversations into the real store, then asks for the empty
 * conversation of that machine and directory. The first test settles which of several candidates
 * wins, the second gives each row one reason to be passed over. Since the store is shared, it is
 * reset before every test.
 */
import { beforeEach, expect, test } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { findReusableEmptyThread } from './reusableThread';

const initial = storage.getState();

// Passing `true` replaces the state instead of merging into it, so no session, stream or
// submission of an earlier test is left to be found.
beforeEach(() => {
  storage.setState(initial, true);
  storage.getState().applyMachines([
    {
      id: 'm',
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: true,
      activeAt: 1,
      metadata: {
        host: 'h',
        platform: 'linux',
        pelluCliVersion: '1',
        pelluHomeDir: '',
        homeDir: '/home/ada',
      },
      metadataVersion: 1,
      hostState: null,
      hostStateVersion: 1,
    },
  ]);
});

const metadata = { path: '/home/ada/.norvo/chat/', host: 'h', machineId: 'm' };
const empty = sessionRow({ seq: 0, metadata });
/**
 * The directory is asked for with `~`, while most rows hold the absolute path with a trailing
 * slash; they match only because the machine's `homeDir` goes into both keys. An omitted
 * `isWanted` arrives as undefined, which lets the default accept every id.
 */
const found = (isWanted?: (id: string) => boolean) =>
  findReusableEmptyThread({ machineId: 'm', workdir: '~/.norvo/chat', isWanted })?.id;

test('the empty conversation used last is taken, however its directory is written', () => {
  storage.getState().applySessions([
    { ...empty, updatedAt: 2 },
    { ...empty, id: 'b', updatedAt: 3 },
    { ...empty, id: 'c', updatedAt: 1, metadata: { ...metadata, path: '~/.norvo/chat' } },
  ]);
  // Of the times 2, 3 and 1 the highest wins, which is `b`; once the caller refuses `b`, the row
  // with 2 comes before `c`.
  expect([found(), found((id) => id !== 'b')]).toEqual(['b', 'a']);
});

test('a conversation that has begun, works elsewhere or is not listed is none', () => {
  const { applySessions, applyLiveStream, applySessionMessagesLocal, applySubmissions } = storage.getState();
  // Each row departs from the reusable one in a single respect, so a condition that stops working
  // lets its row through and fails the test. `streaming`, `loaded` and `sent` look empty here and
  // are ruled out only by the store calls that follow.
  applySessions([
    { ...empty, id: 'spoken', seq: 1 },
    { ...empty, id: 'thinking', thinking: true },
    { ...empty, id: 'streaming' },
    { ...empty, id: 'loaded' },
    { ...empty, id: 'sent' },
    { ...empty, id: 'typed', draft: 'Dear' },
    { ...empty, id: 'archived', active: false },
    { ...empty, id: 'hidden', metadata: { ...metadata, flavor: 'task' } },
    { ...empty, id: 'far', metadata: { ...metadata, machineId: 'n' } },
    { ...empty, id: 'project', metadata: { ...metadata, path: '/home/ada' } },
  ]);
  applyLiveStream('streaming', { kind: 'stream-start' });
  applySessionMessagesLocal('loaded', [textRecord(1)], false);
  applySubmissions('sent', [
    {
      id: 's',
      state: 'queued',
      payload: composeOutboxMessage({
        id: 's',
        text: 'Hi',
        images: [],
        skills: [],
        goalMode: false,
        goalBudget: null,
      }),
    },
  ]);
  expect(found()).toBeUndefined();
});
