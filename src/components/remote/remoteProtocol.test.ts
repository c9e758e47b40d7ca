import { expect, test } from 'vitest';
import { remoteEntryState, remoteRoute, remoteRouteFromDeepLinkParams } from './remoteEntry';
import {
  clipboardSetFrames,
  frames,
  type RemoteControlFrame,
  textFrames,
  validateFrame,
} from './remoteFrames';
import { clipboardChord, clipboardShortcut, keyEventToChord } from './remoteKeys';
import { ClipboardReassembler, decodeStatus } from './remoteStatus';
import { changedText, needsSentinelReset, SENTINEL, typingFrames } from './remoteTyping';

const key = (...keys: string[]) => frames.key(keys);
const corner = { xNorm: 0, yNorm: 1 };
const beyond = { xNorm: 1.0001, yNorm: 0 };

test.each([
  ['Darwin', true, null, 'available'],
  ['win32', true, ['remote-control.native.v1'], 'available'],
  ['linux', true, [], 'no-gui'],
  ['linux', false, [], 'offline'],
  ['freebsd', true, null, 'unsupported'],
  ['iOS', true, null, 'hidden'],
  ['', true, null, 'hidden'],
])('the entry of %s, online %s, with %j, is %s', (platform, online, capabilities, kind) => {
  const machine = { platform, online, capabilities };
  expect(remoteEntryState({ ...machine, decryptionFailed: false })).toEqual({ kind });
  expect(remoteEntryState({ ...machine, decryptionFailed: true })).toEqual({ kind: 'hidden' });
});

test('addresses escape their parameters, and name a browser only together with its tab', () => {
  expect(remoteRoute('my mac', 's', { targetId: 'a&b', browserSessionId: 'c' })).toBe(
    '/remote/my%20mac?sessionId=s&targetId=a%26b&browserSessionId=c',
  );
  expect(remoteRoute('m', null, { browserSessionId: 'c' })).toBe('/remote/m');
  expect(remoteRouteFromDeepLinkParams({ machine: ' m ', targetId: ' ', sessionId: ['s'] })).toBe(
    '/remote/m',
  );
  expect(remoteRouteFromDeepLinkParams({ machine: '  ' })).toBeNull();
});

test.each<[RemoteControlFrame, string | null]>([
  [key('ctrl', 'a'), null],
  [key('shift', 'F5'), null],
  [key(), 'empty chord'],
  [key('\n'), 'key not allowed'],
  [frames.text(''), 'bad text'],
  [frames.text('😀'.repeat(512)), null],
  [frames.text('a'.repeat(513)), 'bad text'],
  [frames.move(corner), null],
  [frames.move(beyond), 'out of range'],
  [frames.drag(corner, beyond), 'out of range'],
  [{ ...corner, type: 'scroll', dx: 0, dy: 51 }, 'scroll too large'],
  [{ type: 'clipboard_set', text: '', paste: false, id: 1, part: 1, parts: 1 }, 'bad part'],
])('%j may be sent unless there is a reason: %s', (frame, reason) => {
  expect(validateFrame(frame)).toBe(reason);
});

test('scrolling is rounded to a limited number of whole steps, and texts are split between characters', () => {
  expect([2.5, -2.5, 80].map((dx) => frames.scroll(corner, dx, 0))).toMatchObject([
    { dx: 3 },
    { dx: -2 },
    { dx: 50 },
  ]);
  expect(textFrames('😀'.repeat(513))).toEqual([frames.text('😀'.repeat(512)), frames.text('😀')]);
  expect(clipboardSetFrames('', true, 7)).toEqual([
    { type: 'clipboard_set', text: '', paste: true, id: 7, part: 0, parts: 1 },
  ]);
  expect(clipboardSetFrames('a'.repeat(65_536), true, 1)).toHaveLength(32);
  expect(clipboardSetFrames('a'.repeat(65_537), true, 1)).toBeNull();
});

test.each([
  ['ctrl c', ['ctrl', 'c']],
  ['shift Tab', ['shift', 'tab']],
  ['shift A', null],
  ['meta shift z', ['cmd', 'shift', 'z']],
  ['alt Space', ['alt', 'space']],
  ['F12', ['f12']],
  ['Shift', null],
  ['a', null],
])('the keys %s press %j', (keys, chord) => {
  const names = keys.split(' ');
  const has = (name: string) => names.slice(0, -1).includes(name);
  const event = {
    key: (names.at(-1) ?? '').replace('Space', ' '),
    metaKey: has('meta'),
    ctrlKey: has('ctrl'),
    altKey: has('alt'),
    shiftKey: has('shift'),
  };
  expect(keyEventToChord(event)).toEqual(chord);
  expect(clipboardShortcut(event, false)).toBe(keys === 'ctrl c' ? 'copy' : null);
  expect(clipboardShortcut(event, true)).toBeNull();
});

test("pasting uses the shortcut of the computer's platform", () => {
  expect(['darwin', 'win32', null].map((platform) => clipboardChord(platform, 'v')[0])).toEqual([
    'cmd',
    'ctrl',
    'ctrl',
  ]);
});

test('changes of the hidden field are translated into keys and text', () => {
  expect(typingFrames(SENTINEL, SENTINEL.slice(1))).toEqual([key('backspace')]);
  expect(typingFrames(SENTINEL, `${SENTINEL}a\r\nb`)).toEqual([
    frames.text('a'),
    key('enter'),
    frames.text('b'),
  ]);
  const replaced = typingFrames(SENTINEL, 'new');
  expect(replaced).toHaveLength(65);
  expect(replaced.at(-1)).toEqual(frames.text('new'));
  expect([31, 32, 320, 321].map((length) => needsSentinelReset('a'.repeat(length)))).toEqual([
    true,
    false,
    false,
    true,
  ]);
});

test('late changes of the old content after a reset neither delete nor repeat text', () => {
  const frameAfterReset = (old: string, next: string) =>
    typingFrames(changedText([SENTINEL, old], next), next);
  const short = SENTINEL.slice(33);
  const long = SENTINEL + 'a'.repeat(257);
  expect(frameAfterReset(short, short.slice(1))).toEqual([key('backspace')]);
  expect(frameAfterReset(short, SENTINEL.slice(1))).toEqual([key('backspace')]);
  expect(frameAfterReset(long, `${long}b`)).toEqual([frames.text('b')]);
  expect(frameAfterReset(long, `${SENTINEL}b`)).toEqual([frames.text('b')]);
});

test('only valid messages of the computer are read', () => {
  const decode = (text: string) => decodeStatus(new TextEncoder().encode(text));
  expect(['no JSON', '[]', '{"type":"other"}', '{"type":"clipboard","text":1}'].map(decode)).toEqual([
    null,
    null,
    null,
    null,
  ]);
  expect(decode('{"type":"rejected","reason":{"toString":1}}')).toEqual({ type: 'rejected', reason: '' });
  expect(decode('{"type":"focus","editable":"true"}')).toEqual({ type: 'focus', editable: false });
  expect(decode('{"type":"clipboard","text":"a","seq":"2","truncated":1}')).toEqual({
    type: 'clipboard',
    text: 'a',
    seq: 2,
    part: 0,
    parts: 1,
    truncated: true,
  });
});

test('a text is joined from parts in any order, and a later text replaces an incomplete one', () => {
  const reassembler = new ClipboardReassembler();
  const push = (seq: number, text: string, part: number, parts: number) =>
    reassembler.push({ type: 'clipboard', seq, text, part, parts, truncated: part === 0 })?.text ?? null;
  expect([push(1, 'b', 1, 2), push(2, 'whole', 0, 1), push(1, 'a', 0, 2)]).toEqual([null, 'whole', 'ab']);
  expect([push(3, 'lost', 0, 2), push(4, 'c', 0, 2), push(3, 'late', 1, 2)]).toEqual([null, null, null]);
  expect([push(4, 'x', 2, 2), push(4, 'd', 1, 2)]).toEqual([null, 'cd']);
});
