/*
 * Sends a message through sendOverLocalChannel with a host played by the test, and checks live
 * text, notices and outcome in the real store. A test calls send(), feeds in host events with
 * emit, and completes or fails the command with end. Whether a turn began before or after send()
 * matters, because a new channel looks at that to decide if it may stream the reply. Running sends
 * are kept outside the store, so a test must end its own, or session a would still count as active
 * in the next one.
 */
import { beforeEach, expect, test } from 'vitest';
import { getSessionLiveStream, storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { runtimeNoticeText } from '../transcript/live/liveNotices';
import { addLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { isActiveLocalChannelSession, type LocalSendOutcome, sendOverLocalChannel } from './localChannelSend';
import type { DirectMessage } from './sendMessageLocal';

const message: DirectMessage = { sessionId: 'a', localId: 'm', text: 'hi', permissionMode: 'default' };

addLiveSubscriber('a');

beforeEach(() => {
  // True replaces the whole state instead of merging into it. The session must be put back
  // afterwards, since a channel ignores events for a session that the store doesn't have.
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
});

const beginTurn = () => storage.getState().applySessionActivity('a', { kind: 'turn-start', at: 1 });

/** A send whose host says what the test wants. */
function send() {
  // The command is run before the first await of sendOverLocalChannel, so both functions are
  // replaced by the time send() returns, and a test may emit at once.
  let say = (_event: unknown) => {};
  let end = (_failure?: string) => {};
  const args: Record<string, unknown>[] = [];
  let deliveries = 0;
  const outcome = sendOverLocalChannel(
    message,
    () => {
      deliveries += 1;
    },
    (_command, sent, onEvent) => {
      args.push(sent);
      say = onEvent;
      return new Promise((resolve, reject) => {
        // The host refuses with plain texts.
        end = (failure) => (failure === undefined ? resolve(null) : reject(failure));
      });
    },
  );
  return {
    outcome,
    args,
    deliveries: () => deliveries,
    emit: (event: string, data?: object) => say({ event, data }),
    end: (failure?: string) => end(failure),
  };
}

const liveText = () => getSessionLiveStream('a')?.text ?? '';

test('the reply streams in, message by message, until the command completes', async () => {
  const { args, emit, end, outcome, deliveries } = send();
  expect(args[0]).toMatchObject({
    sessionId: 'a',
    localId: 'm',
    displayText: null,
    images: null,
    model: null,
  });
  expect(isActiveLocalChannelSession('a')).toBe(true);
  emit('delivered');
  // Counted before stream-start, which calls onDelivered too and would make it 2.
  expect(deliveries()).toBe(1);
  beginTurn();
  emit('stream-start');
  emit('thinking-delta', { text: 'Hm' });
  expect(getSessionLiveStream('a')).toMatchObject({ active: true, thinking: 'Hm' });
  emit('text-delta', { text: 'One', messageId: '1' });
  emit('text-delta', { text: 'Two', messageId: '2' });
  // The new id flushed One under id 1, while Two is still held in the typewriter. The flush at
  // finished emits Two and more under id 2, which takes the place of One.
  expect(liveText()).toBe('One');
  emit('text-delta', { text: ' and more', messageId: '2' });
  emit('finished');
  expect(liveText()).toBe('Two and more');
  expect(storage.getState().sessions.get('a')?.thinking).toBe(false);
  end();
  expect(await outcome).toBe('accepted');
  expect(isActiveLocalChannelSession('a')).toBe(false);
});

test('text that comes after the transcript has its message is dropped; the next message shows', () => {
  const { emit, end } = send();
  emit('stream-start');
  emit('text-delta', { text: 'One', messageId: '1' });
  emit('stream-end');
  storage.getState().applyLiveStream('a', { kind: 'canonical-message', messageId: '1' });
  // Id 1 is not new to the channel, so it keeps its old generation, finds itself replaced and
  // drops the text. For id 2 below the generation is read again, and Two passes.
  emit('text-delta', { text: ' late', messageId: '1' });
  emit('stream-end');
  expect(liveText()).toBe('');
  emit('text-delta', { text: 'Two', messageId: '2' });
  emit('stream-end');
  expect(liveText()).toBe('Two');
  end();
});

test('two messages sent in one turn show its reply once', async () => {
  const first = send();
  const second = send();
  const both = (event: string, data?: object) => {
    first.emit(event, data);
    second.emit(event, data);
  };
  both('text-delta', { text: 'One', messageId: '1' });
  both('stream-end');
  expect(liveText()).toBe('One');
  // So far the second channel, being the newest, was the source and the first left the text alone.
  // Now the first takes over, and its "!" is added to the One that the store holds under the same
  // id.
  second.end('lost');
  await second.outcome;
  expect(isActiveLocalChannelSession('a')).toBe(true);
  first.emit('text-delta', { text: '!', messageId: '1' });
  first.end();
  await first.outcome;
  expect(liveText()).toBe('One!');
});

test('a message sent into a running turn leaves its text to the earlier source, until the next turn starts', () => {
  const { applyLiveStream } = storage.getState();
  beginTurn();
  applyLiveStream('a', { kind: 'text-delta', text: 'One' });
  const { emit, end } = send();
  expect(isActiveLocalChannelSession('a')).toBe(false);
  emit('text-delta', { text: ' of many', messageId: '1' });
  emit('finished');
  expect(liveText()).toBe('One');
  // This sets receivesWholeReply before the source is looked up, so the channel already streams
  // this very event.
  emit('stream-start');
  expect(isActiveLocalChannelSession('a')).toBe(true);
  emit('text-delta', { text: 'Two', messageId: '2' });
  emit('finished');
  expect(liveText()).toBe('Two');
  end();
});

test('an error that the user can put right is shown, another one ends the live text', () => {
  const { emit, end } = send();
  const notice = () => runtimeNoticeText(getSessionLiveStream('a')?.notice ?? '');
  emit('retry', { attempt: 1, max_attempts: 3, delay_ms: 500, message: 'busy' });
  expect(notice()).toContain('busy');
  emit('error', { message: 'Sign in', recoverable: true });
  expect(notice()).toContain('Sign in');
  emit('error', { message: 'Broken' });
  expect(getSessionLiveStream('a')).toBeNull();
  end();
});

// Acceptance outweighs the error text: stream-start counts as acceptance, retry does not. The
// timeout text may stand anywhere in the error, so a prefix such as "Local: " makes no difference.
test.each<[events: string[], failure: string, LocalSendOutcome]>([
  [['stream-start'], 'RPC request timed out after 30000ms', 'accepted'],
  [[], 'Local: RPC request timed out after 30000ms', 'timed-out'],
  [['retry'], 'unknown command', 'fallback'],
])('a command that fails after %j with "%s" counts as %s', async (events, failure, expected) => {
  const { emit, end, outcome } = send();
  for (const event of events) emit(event);
  end(failure);
  expect(await outcome).toBe(expected);
});
