/*
 * Feeds small hand-made records to `reducer` and checks the messages that each call returns. Tests
 * in which a later record must meet the rows of an earlier one keep one state across their calls,
 * while `shown` starts from a new one. A call returns just the rows that it touched, so an empty
 * list says nothing about what the state holds.
 */
import { expect, test } from 'vitest';
import type { MessageMeta } from '../records/messageMeta';
import type { NormalizedMessage, UserBlock } from '../records/normalizedMessage';
import { createReducer, reducer } from './messageReducer';
import { agent, call, event, image, text, user } from './testRecords.fixture';

const PNG = { type: 'base64', media_type: 'image/png', data: 'AAAA' } as const;

const shown = (...records: NormalizedMessage[]) => reducer(createReducer(), records).messages;

test('a record gives its rows once, however often it comes', () => {
  const state = createReducer();
  const thinking = { type: 'thinking', thinking: 'Hm', uuid: 'a', parentUUID: null } as const;
  const record = agent('a', 5, thinking, text('On my way', { interim: true }), text('Done'));
  const common = { realID: 'a', createdAt: 5, kind: 'agent-text' };
  // Row ids join the record's id and the item's index, and thinking counts as an item, so the last
  // text is `a#2`.
  expect(reducer(state, [record, user('b', 6, 'Thanks'), record]).messages).toEqual([
    { ...common, id: 'a#0', text: 'Hm', isThinking: true },
    { ...common, id: 'a#1', text: 'On my way', isInterim: true },
    { ...common, id: 'a#2', text: 'Done' },
    { id: 'b#user', realID: 'b', createdAt: 6, kind: 'user-text', text: 'Thanks' },
  ]);
  // `addAgentRows` has noted the record's id in `messageIds`, and `sortBatch` passes over
  // main-chain records that are noted there.
  expect(reducer(state, [record]).messages).toEqual([]);
});

test('images join the last text before them, else they open a row', () => {
  const [url, path] = [{ image_url: 'https://x/1' }, { file_path: '/2' }];
  // The image at index 0 has no text before it and opens `a#0`. The text at index 1 then collects
  // the images at 2 and 3, which is why there is no `a#2`.
  expect(
    shown(agent('a', 1, image(url), text('Look'), image(path), image({ ...url, display_only: true }))),
  ).toEqual([
    expect.objectContaining({
      id: 'a#0',
      text: '',
      images: [{ media_type: 'image/png', url: 'https://x/1' }],
    }),
    expect.objectContaining({
      id: 'a#1',
      images: [
        { media_type: 'image/png', file_path: '/2' },
        { media_type: 'image/png', url: 'https://x/1', display_only: true },
      ],
    }),
  ]);
});

test('an image of the agent is kept inline up to its limit', () => {
  const sized = (length: number) => image({ source: { ...PNG, data: 'A'.repeat(length) } });
  // The limit itself still passes: 524,288 characters of `data` give a row. One more and the image
  // is dropped, and as record `b` holds nothing else, it has no row at all.
  expect(shown(agent('a', 1, sized(524_288)), agent('b', 1, sized(524_289))).map(({ id }) => id)).toEqual([
    'a#0',
  ]);
});

test("a message's bubble follows its delivery state and the transcript's copy of it", () => {
  const state = createReducer();
  const attachments = [{ name: 'a.txt', kind: 'file' as const }];
  const write = (value: string, meta?: MessageMeta, ...images: UserBlock[]) => {
    const content = [{ type: 'text' as const, text: value }, ...images];
    // With `meta` the record stands for the bubble on this device, with the time 9; without, for
    // the transcript's copy, with the time 8. The two times show whose `createdAt` the row has in
    // the end.
    const createdAt = meta ? 9 : 8;
    return reducer(state, [{ id: 'm', createdAt, isSidechain: false, role: 'user', content, meta }]).messages;
  };
  const inline = { type: 'image', source: PNG } as const;
  const stored = {
    type: 'image',
    source: { type: 'file_ref', file_id: 'f', media_type: 'image/png' },
  } as const;
  write('Hi', { deliveryState: 'sending', displayText: 'Hi!', attachments }, inline);

  // This record brings only a new delivery state. The display text and the attachments have to
  // survive from the one before.
  expect(write('Hi', { deliveryState: 'failed' }, inline)).toMatchObject([
    {
      id: 'm#user',
      displayText: 'Hi!',
      attachments,
      meta: { deliveryState: 'failed' },
      images: [{ data: 'AAAA' }],
    },
  ]);
  // The copy's words, time and stored image replace those of the bubble. The attachments, which
  // the copy lacks, stay, while the display text and the delivery state go.
  const [copy] = write('Hi there', undefined, stored);
  expect(copy).toMatchObject({ text: 'Hi there', createdAt: 8, attachments, images: [{ file_id: 'f' }] });
  expect(copy).not.toHaveProperty('displayText');
  expect(copy?.meta).not.toHaveProperty('deliveryState');
  // The row now has no delivery state, the same time 8 and no inline `data`, so
  // `rewriteKnownUserRows` takes it as final and skips even a changed text.
  expect(write('Changed')).toEqual([]);
});

test('a path that was sent as words stays words when the transcript reads it back as a file', () => {
  const state = createReducer();
  const path = '/var/log/app.log';
  const sent = user('m', 1, path);
  // The delivery state makes the row a bubble, so the next record rewrites it although both have
  // the time 1.
  reducer(state, [{ ...sent, meta: { deliveryState: 'sending' } }]);
  const meta = { displayText: '', attachments: [{ name: 'app.log', kind: 'file' as const, path }] };
  const [copy] = reducer(state, [{ ...sent, meta }]).messages;
  expect(copy).toMatchObject({ text: path });
  expect(copy).not.toHaveProperty('displayText');
  expect(copy).not.toHaveProperty('attachments');
});

test('a picture whose bytes were left out of its record makes no row', () => {
  const source = { type: 'base64', media_type: 'image/png', data: '' };
  expect(shown(agent('a', 1, image({ source })))).toEqual([]);
});

test('events are found in the records of agents, and replace everything else in them', () => {
  const title = call('t', { name: 'mcp__pellu__change_title', input: { title: 'Plan' } });
  const limit = 'Claude AI usage limit reached|42';
  // Messages come in the order in which `reducer` adds rows, not by time: first the events found
  // in `b` and `c`, then the text of `d`, and last the mode switch, although it is the oldest.
  expect(
    shown(
      event('a', 1, { type: 'switch', mode: 'remote' }),
      agent('b', 2, text('Let me see'), title),
      agent('c', 3, text(limit)),
      agent('d', 4, text(`${limit}.`)),
    ).map((message) => [message.id, message.kind === 'agent-event' && message.event]),
  ).toEqual([
    ['b#event', { type: 'message', message: 'Title changed to "Plan"' }],
    ['c#event', { type: 'limit-reached', endsAt: 42 }],
    ['d#0', false],
    ['a#mode-switch', { type: 'switch', mode: 'remote' }],
  ]);
});

test('the agent reports once that it is ready, without a row', () => {
  const state = createReducer();
  const ready = event('a', 1, { type: 'ready' });
  expect(reducer(state, [ready])).toEqual({ messages: [], hasReadyEvent: true });
  // The first call noted the id in `messageIds` without adding a row, so the repeated record never
  // reaches the branch that sets `isReady`.
  expect(reducer(state, [ready])).toEqual({ messages: [] });
});
