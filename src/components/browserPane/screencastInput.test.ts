/*
 * Checks how key and pointer events become DevTools input messages, and where a page lies on a
 * canvas of another shape. The pointer test runs on a bare EventTarget with just the canvas
 * methods that the listeners call, and collects the messages in an array.
 */
import { expect, test } from 'vitest';
import { letterboxRect } from '@/utils/letterbox';
import { forwardInput, keyEvent } from './screencastInput';

const NO_KEYS = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };

test.each([
  { name: 'a letter', event: { key: 'é' }, sent: { type: 'keyDown', text: 'é' } },
  { name: 'Enter', event: { key: 'Enter' }, sent: { type: 'keyDown', text: '\r' } },
  { name: 'a key that writes nothing', event: { key: 'ArrowUp' }, sent: { type: 'rawKeyDown' } },
  { name: 'a shortcut', event: { key: 'a', ctrlKey: true }, sent: { type: 'rawKeyDown', modifiers: 2 } },
  { name: 'AltGr', event: { key: '@', ctrlKey: true, altKey: true }, sent: { type: 'keyDown', text: '@' } },
  { name: 'a released key', event: { type: 'keyup', key: 'a' }, sent: { type: 'keyUp' } },
])('$name reaches the page', ({ event, sent }) => {
  const pressed = { type: 'keydown', code: '', keyCode: 0, location: 0, repeat: false, ...NO_KEYS, ...event };
  const message = keyEvent(pressed);
  expect(message).toMatchObject(sent);
  // toMatchObject ignores additional fields, so this line is what notices text sent along with a
  // shortcut or a released key.
  expect('text' in message).toBe('text' in sent);
});

test('a wide page is centred on a square canvas', () => {
  // The width limits the scale: 800 / 1600 = 0.5. The height becomes 900 * 0.5 = 450, which leaves
  // (800 - 450) / 2 = 175 above the page.
  const place = letterboxRect({ width: 800, height: 800 }, { width: 1600, height: 900 });
  expect(place).toEqual({ x: 0, y: 175, width: 800, height: 450 });
});

test('a press that the system breaks off is released in the page, without a click', () => {
  const canvas = Object.assign(new EventTarget(), {
    getBoundingClientRect: () => ({ left: 0, top: 0 }),
    focus() {},
    setPointerCapture() {},
  }) as unknown as HTMLCanvasElement;
  const sent: unknown[] = [];
  const page = { width: 100, height: 100 };
  forwardInput(
    canvas,
    () => ({ place: { x: 0, y: 0, ...page }, page }),
    (_method, params) => sent.push(params),
    async () => {},
  );
  const fire = (type: string, fields: object) => canvas.dispatchEvent(Object.assign(new Event(type), fields));
  fire('pointerdown', { clientX: 5, clientY: 5, button: 0, buttons: 1 });
  // A cancelled pointer reports button -1, so the release has to take its button from the press
  // before it.
  fire('pointercancel', { clientX: 0, clientY: 0, button: -1, buttons: 0 });
  expect(sent).toMatchObject([
    { type: 'mousePressed', button: 'left', clickCount: 1 },
    { type: 'mouseReleased', button: 'left', clickCount: 0 },
  ]);
});
