/** Scripts that must run before anything else in a framed page. They tell `frameFocus` how the page has got the focus. */
import { scriptJson } from '@/utils/scriptJson';

/** The app's message to a page that has the focus by right. The page itself never receives it. */
export const KEYS_ARE_YOURS = 'norvo:keys-are-yours';

/**
 * Many pages put the focus into a field when they start, while the user may be typing elsewhere. With this script, a page
 * only moves the focus that it has, or after a press. Needs a function `report`, which the page can't call, and the window
 * `app`, which answers.
 */
export const ONLY_OWN_FOCUS = `{
  const { apply } = Reflect;
  const { hasFocus } = Document.prototype;
  const { setTimeout, UserActivation } = window;
  const { userActivation } = navigator;
  const activity = UserActivation && Object.getOwnPropertyDescriptor(UserActivation.prototype, 'isActive').get;
  const isActive = () => activity !== undefined && apply(activity, userActivation, []);
  const restrict = (owner, name) => {
    const move = owner[name];
    owner[name] = function (...args) {
      if (apply(hasFocus, document, []) || isActive()) apply(move, this, args);
    };
  };
  for (const owner of [window, HTMLElement.prototype, SVGElement.prototype]) restrict(owner, 'focus');
  for (const { prototype } of [HTMLInputElement, HTMLTextAreaElement]) restrict(prototype, 'select');

  // Each time that the page gets the focus, no key is meant for it until a press or the app says that the user is there.
  let isVisited = false;
  let pressedAt = -Infinity;
  const pageTime = performance.now.bind(performance);
  let keys = 0;
  const { preventDefault, stopImmediatePropagation } = Event.prototype;
  const { get: keyOf } = Object.getOwnPropertyDescriptor(KeyboardEvent.prototype, 'key');
  const admitKey = (event) => {
    if (!event.isTrusted) return;
    keys += 1;
    // The Tab key that leads to the page is released in it.
    isVisited ||= event.type === 'keyup' && apply(keyOf, event, []) === 'Tab';
    if (isVisited) return;
    apply(preventDefault, event, []);
    apply(stopImmediatePropagation, event, []);
  };
  // The text of an input method or of dictation can't be prevented. Without a cursor, it has no place to go.
  const { get: activeOf } = Object.getOwnPropertyDescriptor(Document.prototype, 'activeElement');
  const { getSelection } = window;
  const { removeAllRanges } = Selection.prototype;
  const { blur } = HTMLElement.prototype;
  const admitComposing = (event) => {
    if (!event.isTrusted) return;
    // The browser counts the user as active then, as after a screen reader's move.
    keys += 1;
    if (isVisited) return;
    apply(stopImmediatePropagation, event, []);
    apply(removeAllRanges, apply(getSelection, window, []), []);
    apply(blur, apply(activeOf, document, []), []);
  };
  // It receives such text without any of these events.
  Reflect.deleteProperty(window, 'EditContext');
  const { get: typeOf } = Object.getOwnPropertyDescriptor(Event.prototype, 'type');
  const { get: pointerOf } = Object.getOwnPropertyDescriptor(PointerEvent.prototype, 'pointerType');
  const notePress = (event) => {
    if (!event.isTrusted) return;
    // A finger that goes down may only scroll.
    if (apply(typeOf, event, []) === 'pointerdown' && apply(pointerOf, event, []) === 'touch') return;
    // Where the page prevents it, a press doesn't move the focus.
    isVisited ||= apply(hasFocus, document, []);
    pressedAt = pageTime();
  };
  const { get: targetOf } = Object.getOwnPropertyDescriptor(Event.prototype, 'target');
  const isOfWindow = (event) => event.isTrusted && apply(targetOf, event, []) === window;
  const noteFocus = (event) => {
    if (!isOfWindow(event)) return;
    // The click of a finger moves the focus a little later.
    if (pageTime() - pressedAt < 300) {
      isVisited = true;
      return report('press');
    }
    // A screen reader moves the focus without a press, but the browser then counts the user as active in the page.
    const wasActive = isActive();
    const keysBefore = keys;
    setTimeout(() => {
      const isReader = !wasActive && isActive() && keys === keysBefore;
      isVisited ||= isReader;
      report(isReader ? 'press' : 'took');
    });
  };
  const noteBlur = (event) => {
    if (!isOfWindow(event)) return;
    isVisited = false;
    // A press moves the focus here once: the user may be elsewhere a moment later.
    pressedAt = -Infinity;
  };
  const { get: sourceOf } = Object.getOwnPropertyDescriptor(MessageEvent.prototype, 'source');
  const { get: dataOf } = Object.getOwnPropertyDescriptor(MessageEvent.prototype, 'data');
  const noteAnswer = (event) => {
    if (!event.isTrusted || apply(sourceOf, event, []) !== app) return;
    if (apply(dataOf, event, []) !== '${KEYS_ARE_YOURS}') return;
    apply(stopImmediatePropagation, event, []);
    isVisited = apply(hasFocus, document, []);
  };
  const { addEventListener: listen } = EventTarget.prototype;
  const on = (type, listener) => apply(listen, window, [type, listener, true]);
  // Opening the document again removes all listeners, and the page may have replaced the method that adds them.
  var listenForFocus = () => {
    for (const type of ['keydown', 'keypress', 'keyup', 'beforeinput']) on(type, admitKey);
    for (const type of ['compositionstart', 'compositionupdate', 'compositionend']) on(type, admitComposing);
    // A page can prevent any of these.
    for (const type of ['pointerdown', 'mousedown', 'pointerup']) on(type, notePress);
    on('focus', noteFocus);
    on('blur', noteBlur);
    on('message', noteAnswer);
  };
  listenForFocus();
}`;

/** The same for a page without the guard of `pageWalls`. Each word follows the key, which the page never learns. */
export const reportFocus = (key: string) => `{
  const app = parent;
  const report = (word) => app.postMessage(${scriptJson(key)} + word, '*');
  ${ONLY_OWN_FOCUS}
  const notePress = ({ isTrusted }) => isTrusted && report('press');
  addEventListener('mousedown', notePress, true);
  addEventListener('pointerup', notePress, true);
  addEventListener('keydown', ({ isTrusted, key }) => isTrusted && report(key === 'Tab' ? 'tab' : 'key'), true);
}`;
