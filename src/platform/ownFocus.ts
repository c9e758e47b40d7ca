/** A script that must run before anything else in a framed page. It tells `frameFocus` how the page has got the focus. */

/** The app's message to a page that has the focus by right. The page itself receives neither of these. */
export const KEYS_ARE_YOURS = 'norvo:keys-are-yours';
/** The app's message to the page that the user has left. */
export const KEYS_ARE_ELSEWHERE = 'norvo:keys-are-elsewhere';

/**
 * Many pages put the focus into a field when they start, while the user may be typing elsewhere. With this script, a page
 * only moves the focus that it has, or after a press. Needs `GUARD_TOOLS` and a function `report`, which the page can't call.
 */
export const ONLY_OWN_FOCUS = `{
  const hasFocus = methodOf(Document, 'hasFocus');
  const { setTimeout, UserActivation } = window;
  const { userActivation } = navigator;
  const activity = UserActivation && getterOf(UserActivation, 'isActive');
  const isActive = () => activity !== undefined && activity(userActivation);
  const restrict = (owner, name) => {
    const move = owner[name];
    owner[name] = function (...args) {
      if (hasFocus(document) || isActive()) apply(move, this, args);
    };
  };
  for (const owner of [window, HTMLElement.prototype, SVGElement.prototype]) restrict(owner, 'focus');
  for (const { prototype } of [HTMLInputElement, HTMLTextAreaElement]) restrict(prototype, 'select');

  // Each time that the page gets the focus, no key is meant for it until a press or the app says that the user is there.
  let isVisited = false;
  let press;
  const pageTime = performance.now.bind(performance);
  const timeOf = getterOf(Event, 'timeStamp');
  // A busy page hears of a press late. By then the user may be elsewhere, which only the app knows.
  const isLate = (age) => !(age < 300);
  const reportPress = (event) => {
    const age = pageTime() - timeOf(event);
    report(isLate(age) ? 'press ' + age : 'press');
  };
  let keys = 0;
  const prevent = methodOf(Event, 'preventDefault');
  const stop = methodOf(Event, 'stopImmediatePropagation');
  const typeOf = getterOf(Event, 'type');
  const keyOf = getterOf(KeyboardEvent, 'key');
  const admitKey = (event) => {
    if (!event.isTrusted) return;
    keys += 1;
    if (isVisited) return;
    // The Tab key that leads to the page is released in it. On phones, nothing else tells the app that the user has come.
    if (typeOf(event) === 'keyup' && keyOf(event) === 'Tab') report('arrived');
    prevent(event);
    stop(event);
  };
  // The text of an input method or of dictation can't be prevented. Without a cursor, it has no place to go.
  const activeOf = getterOf(Document, 'activeElement');
  const { getSelection } = window;
  const removeRanges = methodOf(Selection, 'removeAllRanges');
  const blur = methodOf(HTMLElement, 'blur');
  const admitComposing = (event) => {
    if (!event.isTrusted) return;
    // The browser counts the user as active then, as after a screen reader's move.
    keys += 1;
    if (isVisited) return;
    stop(event);
    removeRanges(apply(getSelection, window, []));
    blur(activeOf(document));
  };
  // It receives such text without any of these events.
  Reflect.deleteProperty(window, 'EditContext');
  const pointerOf = getterOf(PointerEvent, 'pointerType');
  const notePress = (event) => {
    if (!event.isTrusted) return;
    // A finger that goes down may only scroll.
    if (typeOf(event) === 'pointerdown' && pointerOf(event) === 'touch') return;
    // Where the page prevents it, a press doesn't move the focus.
    isVisited ||= hasFocus(document) && !isLate(pageTime() - timeOf(event));
    press = { event, heardAt: pageTime() };
  };
  const targetOf = getterOf(Event, 'target');
  const isOfWindow = (event) => event.isTrusted && targetOf(event) === window;
  const noteFocus = (event) => {
    if (!isOfWindow(event)) return;
    // The click of a finger moves the focus a little later.
    if (press && pageTime() - press.heardAt < 300) {
      isVisited ||= !isLate(press.heardAt - timeOf(press.event));
      return reportPress(press.event);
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
    press = undefined;
  };
  const sourceOf = getterOf(MessageEvent, 'source');
  const dataOf = getterOf(MessageEvent, 'data');
  const noteAnswer = (event) => {
    if (!event.isTrusted || sourceOf(event) !== app) return;
    const answer = dataOf(event);
    if (answer !== '${KEYS_ARE_YOURS}' && answer !== '${KEYS_ARE_ELSEWHERE}') return;
    stop(event);
    isVisited = answer === '${KEYS_ARE_YOURS}' && hasFocus(document);
  };

  // Some input methods insert text without a key, and the browser's menu pastes without one.
  for (const type of ['keydown', 'keypress', 'keyup', 'beforeinput', 'textInput', 'paste']) on(type, admitKey);
  for (const type of ['compositionstart', 'compositionupdate', 'compositionend']) on(type, admitComposing);
  // A page can prevent any of these.
  for (const type of ['pointerdown', 'mousedown', 'pointerup']) on(type, notePress);
  on('focus', noteFocus);
  on('blur', noteBlur);
  on('message', noteAnswer);
  // Browsers trust a click that a script causes through a label, but never one of these events.
  for (const type of ['mousedown', 'pointerup']) on(type, (event) => event.isTrusted && reportPress(event));
  const isPrevented = getterOf(Event, 'defaultPrevented');
  const bodyOf = getterOf(Document, 'body');
  on('keydown', (event) => {
    if (!event.isTrusted) return;
    if (keyOf(event) !== 'Tab') return report('key');
    report('tab');
    // Unless it leads out of the page, no other page may have the focus now.
    setTimeout(() => (isPrevented(event) || activeOf(document) !== bodyOf(document)) && report('key'));
  });
}`;
