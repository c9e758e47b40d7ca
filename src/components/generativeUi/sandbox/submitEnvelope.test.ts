import { expect, test } from 'vitest';
import {
  formatBridgeMessage,
  parseBridgeRequest,
  parseSubmitEnvelope,
  type SubmitSource,
  widgetIdFor,
} from './submitEnvelope';

const submit = (fields: object) => parseBridgeRequest({ type: 'submit', action: 'pick', ...fields });
/** Data whose JSON has this many bytes. */
const dataOfBytes = (bytes: number) => ({ a: 'é'.repeat((bytes - 8) / 2) });

test('valid requests are accepted, and long ones are cut', () => {
  expect(parseBridgeRequest({ type: 'send', text: ` ${'x'.repeat(5000)}` })).toEqual({
    type: 'send',
    text: 'x'.repeat(4000),
  });
  expect(submit({ action: ' pick ', label: ' Take it ' })).toEqual({
    type: 'submit',
    action: 'pick',
    data: {},
    label: 'Take it',
  });
  expect(submit({ label: ' ' })).toEqual({ type: 'submit', action: 'pick', data: {} });
  expect(submit({ data: dataOfBytes(8192) })).not.toBeNull();
});

test('a request with anything else in it is refused', () => {
  const circle: Record<string, unknown> = {};
  circle.circle = circle;
  const refused = [
    { data: dataOfBytes(8194) },
    ...[null, [], 1, 'a', new Date(), new Map(), circle].map((data) => ({ data })),
    ...['', 'a b', 'a/b', 'a'.repeat(65), 1].map((action) => ({ action })),
  ];
  for (const fields of refused) expect(submit(fields), String(Object.values(fields))).toBeNull();
  expect(parseBridgeRequest({ type: 'send', text: ' ' })).toBeNull();
});

test('the agent gets a readable line and the envelope, which reads back', () => {
  const source: SubmitSource = { kind: 'widget', widgetId: 'w-1', sessionId: 's' };
  const text = formatBridgeMessage({ type: 'submit', action: 'pick', data: { n: 1 } }, source);
  expect(text).toBe(
    '提交了 pick\n\n```norvo-submit\n' +
      '{"v":1,"action":"pick","data":{"n":1},"source":{"kind":"widget","widgetId":"w-1","sessionId":"s"}}\n```',
  );
  const body = text.split('\n')[3] ?? '';
  expect(parseSubmitEnvelope(` ${body}\n`)).toEqual({ v: 1, action: 'pick', data: { n: 1 }, source });
  for (const broken of ['', body.replace('"v":1', '"v":"1"'), body.replace('"widget"', '"other"')]) {
    expect(parseSubmitEnvelope(broken)).toBeNull();
  }
  const sourceless = formatBridgeMessage({ type: 'submit', action: 'pick', data: {} });
  expect(parseSubmitEnvelope(sourceless.split('\n')[3] ?? '')).toBeNull();
});

test.each([
  ['Add\n```js\nlet a', 'Add\n```js\nlet a\n```'],
  ['Add\n```js\nlet a\n```', 'Add\n```js\nlet a\n```'],
  ['Add ``` this', 'Add ``` this'],
])('the envelope follows %j as a block of its own', (label, written) => {
  const text = formatBridgeMessage({ type: 'submit', action: 'add', data: {}, label });
  expect(text.slice(0, text.indexOf('\n\n```norvo-submit'))).toBe(written);
});

test('a widget is identified by the start of its hash and its index', () => {
  const hash = (bytes: Uint8Array) => String(bytes.length).padEnd(64, '0');
  expect(widgetIdFor('é!', 2, hash)).toBe('w-300000000000-2');
});
