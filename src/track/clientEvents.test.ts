/*
 * Checks the path of a telemetry event: sanitizeEvent cleans or drops it, ClientEvents buffers it,
 * and flush hands batches to a mocked send. The tests hold back or reject the answer of send to
 * see what the buffer keeps while a flush runs and after it fails.
 */
import { expect, test, vi } from 'vitest';
import { type ClientEventBatch, ClientEvents, sanitizeEvent } from './clientEvents';

const app = { version: '1', build: '2', platform: 'web', os: '' };

/**
 * The callbacks read state at each call, so a test can change the user or switch recording off
 * after the events object exists. The clock stands at 7.
 */
function createSender(answer: (batch: ClientEventBatch) => Promise<void> = async () => {}) {
  const send = vi.fn(answer);
  const state = { enabled: true, user: null as string | null };
  const events = new ClientEvents(
    app,
    { send, enabled: () => state.enabled, user: () => state.user, now: () => 7 },
    'session1',
  );
  const track = (from: number, to: number) => {
    for (let index = from; index < to; index++) events.track({ name: `e${index}` });
  };
  const sentSizes = () => send.mock.calls.map(([batch]) => batch.events.length);
  return { events, send, state, track, sentSizes };
}

/**
 * A promise runs its executor at once, so the answer returned here is already the real resolver.
 */
function createAnswer() {
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  return { answer, answered };
}

test.each(['Upper', 'with blank', '', 'x'.repeat(65)])('an event named "%s" is dropped whole', (name) => {
  expect(sanitizeEvent({ name })).toBeNull();
});

// 2.6 rounds to 3, and 129 characters become 127 and an ellipsis, which is the limit of 128. The
// strict comparison also proves that the NaN time leaves no key behind.
test('each field is brought into its limits, or left out', () => {
  const event = sanitizeEvent({
    name: 'topup.buy',
    ms: 5_000_000,
    count: 2.6,
    error: 'password wrong',
    screen: 'x'.repeat(129),
    at: Number.NaN,
  });
  expect(event).toStrictEqual({
    name: 'topup.buy',
    ms: 3_600_000,
    count: 3,
    error: '[redacted]',
    screen: `${'x'.repeat(127)}…`,
  });
  expect(sanitizeEvent({ name: 'a', ms: -5 })?.ms).toBe(0);
});

// The long key and the nested object are skipped before the count, so p0 to p11 fill the twelve
// places.
test('twelve properties are kept; those that do not qualify take no place', () => {
  const many = Object.fromEntries(Array.from({ length: 15 }, (_, index) => [`p${index}`, index]));
  const props = sanitizeEvent({ name: 'a', props: { ['k'.repeat(33)]: 1, nested: {}, ...many } })?.props;
  expect(Object.keys(props ?? {})).toEqual(Object.keys(many).slice(0, 12));
  expect(sanitizeEvent({ name: 'a', props: { nested: {} } })).toStrictEqual({ name: 'a' });
});

// Of 230 events the oldest 30 fall out, so the first batch starts at e30.
test('the buffer holds the newest 200 events and goes out in batches of 40', async () => {
  const { events, send, state, track, sentSizes } = createSender();
  state.user = 'u'.repeat(70);
  track(0, 230);
  expect(events.pending()).toBe(200);
  await events.flush();
  expect(sentSizes()).toEqual([40, 40, 40, 40, 40]);
  expect(send.mock.calls[0]?.[0]).toMatchObject({
    session: 'session1',
    user: 'u'.repeat(64),
    app,
    events: [{ name: 'e30', at: 7 }, ...Array(39).fill({})],
  });
});

// The second batch, e40 to e79, is put back before the 15 events still waiting, which makes 55.
test('a batch that fails comes back to the front and waits for the next flush', async () => {
  const { events, send, track, sentSizes } = createSender();
  send.mockResolvedValueOnce().mockRejectedValueOnce(new Error('offline'));
  track(0, 95);
  await events.flush();
  expect([sentSizes(), events.pending()]).toEqual([[40, 40], 55]);
  await events.flush();
  expect(send.mock.calls[2]?.[0].events[0]?.name).toBe('e40');
  expect(events.pending()).toBe(0);
});

// The first flush takes e0 before it yields. The second returns at once, and the loop of the first
// then sends e1 and e2 together.
test('one flush runs at a time and sends what is recorded meanwhile', async () => {
  const { answer, answered } = createAnswer();
  const { events, track, sentSizes } = createSender(() => answered);
  track(0, 1);
  const first = events.flush();
  track(1, 3);
  await events.flush();
  const finished = events.finishFlush();
  expect(sentSizes()).toEqual([1]);
  answer();
  await finished;
  expect(sentSizes()).toEqual([1, 2]);
  await first;
});

// The failed batch goes back into the list that clear has replaced, so the new buffer stays empty.
test('what was under way when the buffer was cleared does not come back', async () => {
  const { answer, answered } = createAnswer();
  const { events, state, track } = createSender(async () => {
    await answered;
    throw new Error('offline');
  });
  track(0, 50);
  const flushed = events.flush();
  events.clear();
  answer();
  await flushed;
  expect(events.pending()).toBe(0);

  state.enabled = false;
  track(0, 1);
  expect(events.pending()).toBe(0);
});
