import { beforeEach, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { applyTransientSessionRecord, forgetTransientFrames } from '../transcript/live/transientRecords';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import { TransientTypewriters } from './transientTypewriters';

let clock: ReturnType<typeof manualClock>;
let typewriters: TransientTypewriters;
let isSendingHere: boolean;

beforeEach(() => {
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
  addLiveSubscriber('a');
  clock = manualClock();
  isSendingHere = false;
  typewriters = new TransientTypewriters(
    { applyTransientSessionRecord, isActiveLocalChannelSession: () => isSendingHere },
    clock,
  );
  return () => {
    removeLiveSubscriber('a');
    forgetTransientFrames('a');
  };
});

function stream(type: string, details: object = {}): void {
  const content = { type: 'acp', provider: 'norvo', data: { type, ...details } };
  typewriters.handleTransientRecord(
    'a',
    parseLocalShellRawRecord(JSON.stringify({ role: 'agent', content })),
  );
}

const live = () => storage.getState().sessionLiveStream.get('a');
const shown = () => live()?.text ?? '';
const LONG = 'A piece that is too long to be shown at once.';

test('a short piece is shown as it is, a longer one little by little, and what follows waits its turn', () => {
  stream('text-delta', { text: 'Hello ' });
  expect(shown()).toBe('Hello ');
  stream('text-delta', { text: LONG });
  expect(LONG.startsWith(shown().slice(6))).toBe(true);
  expect(shown().length).toBeLessThan(6 + LONG.length);
  stream('text-delta', { text: '!' });
  clock.pass(40);
  expect(shown()).not.toContain('!');
  clock.pass(1000);
  expect(shown()).toBe(`Hello ${LONG}!`);
});

test.each([
  ['stream-end', `${LONG}`],
  ['agent_message_done', LONG],
  ['tool-call-delta', LONG],
  ['thinking-delta', null],
  ['live-user-transcript', null],
  ['stream-start', ''],
])('%s leaves of the waiting text: %j', (type, expected) => {
  stream('text-delta', { text: LONG });
  const before = shown();
  stream(type, { text: 'x', callId: 'c', patch: {} });
  expect(shown()).toBe(expected ?? before);
  clock.pass(1000);
  expect(shown()).toBe(expected ?? LONG);
});

test('numbered pieces are typed once, in whatever state the typewriter is', () => {
  const piece = (_seq: number, text: string) =>
    stream('text-delta', { text, _seq, _epoch: 1, messageId: 'm' });
  stream('stream-start', { _seq: 0, _epoch: 1 });
  piece(1, LONG);
  piece(1, LONG);
  piece(2, ' Two.');
  clock.pass(40);
  piece(2, ' Two.');
  piece(1, LONG);
  clock.pass(1000);
  piece(2, ' Two.');
  piece(3, ' Three.');
  clock.pass(1000);
  expect(shown()).toBe(`${LONG} Two. Three.`);
});

test('the rest of a message is shown before the next one begins', () => {
  const texts: string[] = [];
  const end = storage.subscribe(() => texts.push(`${live()?.publicMessageId} ${shown()}`));
  stream('text-delta', { text: LONG, messageId: 'm1' });
  stream('text-delta', { text: 'Next', messageId: 'm2' });
  expect(texts.slice(-2)).toEqual([`m1 ${LONG}`, 'm2 Next']);
  end();
});

test.each<[string, () => void]>([
  [
    'the transcript has the text',
    () => storage.getState().applyLiveStream('a', { kind: 'canonical-message' }),
  ],
  [
    'a send from here brings the text',
    () => {
      isSendingHere = true;
    },
  ],
  ['the bridge has ended', () => typewriters.dispose()],
])('nothing more is typed once %s', (_name, happen) => {
  stream('text-delta', { text: LONG });
  happen();
  const before = shown();
  clock.pass(1000);
  expect(shown()).toBe(before);
});

test('while a send from here streams the reply, pieces from the daemon are left out', () => {
  stream('text-delta', { text: LONG });
  const before = shown();
  isSendingHere = true;
  stream('text-delta', { text: 'twice' });
  isSendingHere = false;
  clock.pass(1000);
  expect(shown()).toBe(before);
});
