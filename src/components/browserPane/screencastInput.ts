/** Sends the user's input on the canvas to the page that it shows. */
import type { Rect, Size } from '@/utils/letterbox';

type Send = (method: string, params: Readonly<Record<string, unknown>>) => void;

const BUTTONS = ['left', 'middle', 'right', 'back', 'forward'];
/** The largest distance between the clicks of a double click, in pixels. */
const SAME_PLACE = 5;
const DOUBLE_CLICK_MS = 500;
const LINE_PX = 16;

/**
 * `placeOf` returns the page's place on the canvas and its own size; `copy` puts what is selected in the page on this
 * device's clipboard. Returns the function that removes the listeners.
 */
export function forwardInput(
  canvas: HTMLCanvasElement,
  placeOf: () => { place: Rect; page: Size } | null,
  send: Send,
  copy: () => Promise<void>,
): () => void {
  const ending = new AbortController();
  const listen = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => canvas.addEventListener(type, listener, { signal: ending.signal, passive: false });
  let lastPress = { x: 0, y: 0, time: 0, count: 0, button: 0 };

  const mouse = (type: string, event: MouseEvent, more: object = {}) => {
    const shown = placeOf();
    if (!shown) return;
    const { place, page } = shown;
    const bounds = canvas.getBoundingClientRect();
    send('Input.dispatchMouseEvent', {
      type,
      x: ((event.clientX - bounds.left - place.x) * page.width) / place.width,
      y: ((event.clientY - bounds.top - place.y) * page.height) / place.height,
      modifiers: modifiersOf(event),
      buttons: event.buttons,
      ...more,
    });
  };

  listen('pointerdown', (event) => {
    const { clientX: x, clientY: y, timeStamp: time, pointerId, button } = event;
    const isSamePlace = Math.abs(x - lastPress.x) < SAME_PLACE && Math.abs(y - lastPress.y) < SAME_PLACE;
    const isRepeated = isSamePlace && time - lastPress.time < DOUBLE_CLICK_MS;
    lastPress = { x, y, time, count: isRepeated ? lastPress.count + 1 : 1, button };
    event.preventDefault();
    canvas.focus();
    // A drag continues outside the canvas.
    canvas.setPointerCapture(pointerId);
    mouse('mousePressed', event, { button: BUTTONS[button], clickCount: lastPress.count });
  });
  listen('pointerup', (event) =>
    mouse('mouseReleased', event, { button: BUTTONS[event.button], clickCount: lastPress.count }),
  );
  // The system takes over, as when a finger begins to scroll: released away from where it began, the press clicks nothing.
  listen('pointercancel', (event) =>
    mouse('mouseReleased', event, { button: BUTTONS[lastPress.button], clickCount: 0 }),
  );
  listen('pointermove', (event) => mouse('mouseMoved', event));
  listen('contextmenu', (event) => event.preventDefault());
  listen('wheel', (event) => {
    event.preventDefault();
    const unit = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE_PX : 1;
    mouse('mouseWheel', event, { deltaX: event.deltaX * unit, deltaY: event.deltaY * unit });
  });

  const pressKey = (event: KeyboardEvent) => {
    // The browser reports pasted text in an event of its own. F6 moves the focus out of the page, as in any browser.
    if ((isShortcut(event) && event.key.toLowerCase() === 'v') || event.key === 'F6') return;
    event.preventDefault();
    const pressed = keyEvent(event);
    const press = () => send('Input.dispatchKeyEvent', pressed);
    // The page itself would copy to the clipboard of its own browser. What it cuts is copied before it is gone.
    if (event.type === 'keydown' && isShortcut(event) && /^[cx]$/i.test(event.key)) void copy().then(press);
    else press();
  };
  listen('keydown', pressKey);
  listen('keyup', pressKey);
  listen('paste', (event) => {
    event.preventDefault();
    send('Input.insertText', { text: event.clipboardData?.getData('text/plain') ?? '' });
  });
  return () => ending.abort();
}

export function keyEvent(
  event: Pick<
    KeyboardEvent,
    | 'type'
    | 'key'
    | 'code'
    | 'keyCode'
    | 'location'
    | 'repeat'
    | 'altKey'
    | 'ctrlKey'
    | 'metaKey'
    | 'shiftKey'
  >,
) {
  const { type, key, code, keyCode, location, repeat } = event;
  const written = key === 'Enter' ? '\r' : [...key].length === 1 && !isShortcut(event) ? key : undefined;
  return {
    // A key without a character must not send "keyDown", or the page would wait for the character.
    type: type === 'keyup' ? 'keyUp' : written ? 'keyDown' : 'rawKeyDown',
    key,
    code,
    windowsVirtualKeyCode: keyCode,
    location,
    autoRepeat: repeat,
    modifiers: modifiersOf(event),
    ...(type !== 'keyup' && written && { text: written }),
  };
}

/** AltGr, which types characters, is reported as Control and Alt. */
function isShortcut({
  altKey,
  ctrlKey,
  metaKey,
}: Pick<KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey'>): boolean {
  return metaKey || (ctrlKey && !altKey);
}

/** The protocol's bits for modifier keys. */
function modifiersOf(
  event: Pick<MouseEvent | KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>,
): number {
  return (
    (event.altKey ? 1 : 0) | (event.ctrlKey ? 2 : 0) | (event.metaKey ? 4 : 0) | (event.shiftKey ? 8 : 0)
  );
}
