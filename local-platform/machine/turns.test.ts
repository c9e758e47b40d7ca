/*
 * Runs whole turns of the agent against a test machine and checks what is stored and what is sent
 * to clients. A test sends a message or calls a method of the session, lets the work advance until
 * the session is idle or a certain event was sent, and then reads the rows or the recorded events.
 * The text of a message, such as `markdown`, `fail` or `take long`, selects the behaviour that the
 * test needs. Several tests act while a turn is still running, so the place of each wait matters
 * as much as the calls.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { startTestMachine, type TestMachine } from './testMachine';

let machine: TestMachine;
let session: string;

// Each test has its own machine and session, so events and rows of one test can't be counted in
// another.
beforeEach(async () => {
  machine = await startTestMachine();
  session = await machine.newSession();
});
afterEach(() => machine.end());

const userRows = async () =>
  (await machine.rows(session)).filter((row) => row.role === 'user').map((row) => row.id);

/**
 * The texts of the agent's messages. Other items, such as tool calls and errors, are dropped.
 */
const said = async () =>
  (await machine.items(session)).flatMap((item) => (item.type === 'message' ? String(item.message) : []));

describe('a message', () => {
  it('gets an answer that is streamed, and then stored with the same text', async () => {
    expect(await machine.send(session, 'markdown', 'm1')).toMatchObject({ dispatched: true, messages: [] });
    await machine.idle(session);
    // Transient events carry the pieces of the stream, each as a JSON record in `message`. Stored
    // rows are announced under the same event name and are left out here.
    const frames = machine.sentEvents.flatMap(({ name, payload }) =>
      name === 'message-appended' && payload.transient
        ? JSON.parse(String(payload.message)).content.data
        : [],
    );
    expect([frames.at(0).type, frames.at(-1).type]).toEqual(['stream-start', 'stream-end']);
    // The pieces are numbered from 1 without gaps, in the order in which they were sent.
    expect(frames.map((frame) => frame._seq)).toEqual(frames.map((_, index) => index + 1));
    const deltas = frames.filter((frame) => frame.type === 'text-delta');
    const [answer] = await machine.items(session);
    // The stored answer has the id that the pieces named, and its text is exactly the pieces
    // joined together.
    expect(answer).toMatchObject({
      id: deltas[0].messageId,
      message: deltas.map(({ text }) => text).join(''),
    });
    expect(await machine.session(session)).toMatchObject({ thinking: false, unread: true });
  });

  it('is sent to the desktop host on this machine as it is sent through the server', async () => {
    await machine.send(session, 'think');
    await machine.idle(session);
    // The payloads of both roads are compared in order. Some events have their content in
    // `message`, others in `payload`.
    const roads = ['session', 'local'].map((road) =>
      machine.sentEvents
        .filter((event) => event.road === road && /message-appended|transient/.test(event.name))
        .map(({ payload }) => payload.message ?? payload.payload),
    );
    expect(roads[0]).toEqual(roads[1]);
  });

  it('waits in the queue while the agent works, and is then delivered once', async () => {
    await machine.send(session, 'markdown', 'm1');
    // The first message has started its turn, so these wait. `m2` is sent twice under one id and
    // must still become a single row.
    for (const id of ['m2', 'm3', 'm2']) {
      expect((await machine.send(session, 'hello', id)).dispatched).toBe(false);
    }
    expect(await machine.call(session, 'queue-remove', { id: 'm3' })).toMatchObject({ removed: true });
    // `m1` has already left the queue and can't be taken back, unlike `m3`, which was still
    // waiting.
    expect(await machine.call(session, 'queue-remove', { id: 'm1' })).toMatchObject({ removed: false });
    await machine.clock.until(
      () => machine.sentEvents.filter(({ name }) => name === 'session-alive').length === 4,
    );
    expect(await userRows()).toEqual(['m1', 'm2']);
    // `m2` is delivered by now. Sending it again reports success, so a client that repeats a
    // message can stop, but no second row appears.
    expect(await machine.send(session, 'hello', 'm2')).toMatchObject({ dispatched: true, messages: [] });
    expect(await userRows()).toEqual(['m1', 'm2']);
  });

  it('that is sent directly reaches the running turn', async () => {
    await machine.send(session, 'take long', 'm1');
    const direct = { id: 'm2', text: 'mind the cat' };
    await machine.call(session, 'send-message-local', direct);
    // The same call again, as from a client that got no reply. The agent must mention the text
    // once only.
    await machine.call(session, 'send-message-local', direct);
    await machine.idle(session);
    expect(await userRows()).toEqual(['m1', 'm2']);
    expect((await said()).filter((text) => text.includes('mind the cat'))).toHaveLength(1);
  });

  it('stays in the queue while the end of the conversation is cut off', async () => {
    await machine.send(session, 'markdown', 'm1');
    await machine.send(session, 'hello', 'm2');
    // Cuts off everything from `m1` on. There is no wait before this call, because `m2` must still
    // be in the queue. It has no row yet, so the cut doesn't touch it, and it is delivered
    // afterwards.
    await machine.call(session, 'rewind-session', { beforeMessageId: 'm1' });
    await machine.idle(session);
    expect(await userRows()).toEqual(['m2']);
  });

  it('that was queued contains its files and skills, as a direct one does', async () => {
    const transfer = { state: 'done', remotePath: '/home/a/12345678-plan.pdf' };
    const attachment = {
      id: 'a',
      name: 'plan.pdf',
      kind: 'file',
      mime: 'application/pdf',
      size: 9,
      transfer,
    };
    // The bytes are no real picture. They only have to come back unchanged when the attachment is
    // read below.
    const picture = { media_type: 'image/png', data: Buffer.from('picture').toString('base64') };
    await machine.call(session, 'queue-message', {
      id: 'm1',
      text: 'look',
      attachments: [attachment],
      images: [picture],
    });
    const [row] = await machine.rows(session);
    // The path of the transferred file is put before the text with a blank line between them. The
    // picture adds no path and appears only among the attachments.
    expect(row?.text).toBe('/home/a/12345678-plan.pdf\n\nlook');
    expect(row?.attachments).toMatchObject([
      { kind: 'image', mime_type: 'image/png' },
      { kind: 'file', name: 'plan.pdf', source: transfer.remotePath },
    ]);
    // The picture is the first attachment, before the file. It is read back by message id and
    // object id.
    const objectId = row?.attachments?.[0]?.object_id;
    const read = await machine.call(session, 'readAttachment', { messageId: 'm1', objectId });
    expect(read).toMatchObject({ success: true, content: picture.data, mimeType: 'image/png' });
  });
});

describe('a turn', () => {
  it('can be stopped, keeps the text so far, and makes room for the next message', async () => {
    await machine.send(session, 'markdown');
    // Waits for the first piece of text. If the turn were stopped sooner, there might be no
    // partial answer to keep.
    await machine.waitForEvent('message-appended', ({ message }) => String(message).includes('text-delta'));
    await machine.send(session, 'hello', 'm2');
    await machine.call(session, 'abort', { reason: 'stop' });
    const [partial] = await said();
    // Far shorter than the full answer, which shows that the stop came in the middle. The record
    // of the stop follows directly after the partial text.
    expect(partial?.length).toBeLessThan(100);
    expect((await machine.items(session)).at(1)).toMatchObject({ type: 'turn_aborted' });
    expect((await userRows()).at(-1)).toBe('m2');
  });

  it('that fails reports the failure after its retries', async () => {
    await machine.send(session, 'fail');
    await machine.idle(session);
    expect((await machine.items(session)).at(-1)).toMatchObject({ type: 'error', recoverable: false });
    // The retry is looked for among the sent events, while the error is the last stored item.
    expect(machine.sentEvents.some(({ payload }) => String(payload.message).includes('"type":"retry"'))).toBe(
      true,
    );
    expect(await machine.session(session)).toMatchObject({ lastTurnError: true });
  });

  it('that a crash has interrupted is closed at the next start, and the queue goes on', async () => {
    await machine.send(session, 'ask', 'm1');
    // The turn must have got as far as its question to the user before the crash, or there would
    // be no open request to clear.
    await machine.waitForEvent('update-state');
    await machine.send(session, 'hello', 'm2');
    // A second machine on the same store, while the first was never ended and so had no chance to
    // tidy up.
    const next = await startTestMachine({ store: machine.store });
    await next.idle(session);
    // Only events of the new machine count, so the end of a stream here comes from its own work on
    // `m2`.
    await next.clock.until(() =>
      next.sentEvents.some(({ payload }) => String(payload.message).includes('stream-end')),
    );
    const rows = await next.rows(session);
    expect(rows.filter((row) => row.role === 'user').map((row) => row.id)).toEqual(['m1', 'm2']);
    // The interrupted turn is closed once, and its open question is withdrawn.
    expect(rows.filter((row) => row.text.includes('turn_aborted'))).toHaveLength(1);
    expect((await next.session(session)).agentState.requests).toEqual({});
    // `afterEach` knows only the first machine, so this one is ended here.
    await next.end();
  });

  it('goes on towards a goal until it is reached', async () => {
    await machine.call(session, 'queue-message', { id: 'm1', text: 'hello', goalMode: true });
    const goal = async () => machine.call(session, 'get-goal');
    // Searches the whole payload as text. A record that is itself a JSON string inside the payload
    // has escaped quotes and doesn't match.
    await machine.clock.until(() =>
      machine.sentEvents.some(({ payload }) => JSON.stringify(payload).includes('"complete"')),
    );
    expect(await goal()).toMatchObject({ objective: 'hello', status: 'complete' });
    await machine.call(session, 'set-goal', { action: 'clear' });
    expect(await goal()).toBeNull();
  });
});

it('deletes a conversation in the middle of its work', async () => {
  await machine.send(session, 'take long');
  // Waits behind the long turn, so the deletion meets both running and queued work.
  await machine.send(session, 'hello');
  await machine.onMachine('delete-session', { sessionId: session });
  expect(await machine.onMachine('get-session', { id: session })).toMatchObject({ success: false });
  // The keys of rows and rewrites contain the session id, so any key left behind under `machine/`
  // would be found here.
  expect(machine.store.entries('machine/').filter(([key]) => key.includes(session))).toEqual([]);
});
