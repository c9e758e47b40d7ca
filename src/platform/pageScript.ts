/** The first script of every framed page: tells the app what the user does in it, and keeps ordinary pages working there. */
import { scriptJson } from '@/utils/scriptJson';

/** What the script posts to the app, each time after the page's key. */
export const PAGE_WORDS = ['started', 'ended', 'focus', 'blur', 'press', 'move', 'key', 'tab'] as const;
export type PageWord = (typeof PAGE_WORDS)[number];

/** Without an origin of its own, a page that reads its `localStorage` would stop with an error. */
export const MEMORY_STORAGE = `
  for (const name of ['localStorage', 'sessionStorage']) {
    const value = Object.create({
      getItem(key) { return Object.hasOwn(this, key) ? this[key] : null; },
      setItem(key, text) { this[key] = String(text); },
      removeItem(key) { delete this[key]; },
      clear() { for (const key in { ...this }) delete this[key]; },
      key(at) { return Object.keys(this)[at] ?? null; },
      get length() { return Object.keys(this).length; },
    });
    Object.defineProperty(window, name, { value });
  }`;

/** `more` runs in the same function, where `key` and `app` are known. */
export const pageScript = (key: string, more = '') => `<script>(() => {
  // Otherwise, a function that the page has replaced could read its caller's text, with the key in it.
  'use strict';
  document.currentScript.remove();
  const app = parent;
  const key = ${scriptJson(key)};
  const report = (word) => app.postMessage(key + word, '*');
  const on = (types, hear) => {
    for (const type of types) addEventListener(type, (event) => event.isTrusted && hear(event), true);
  };
  report('started');
  on(['pagehide'], () => report('ended'));
  let pressedAt = -Infinity;
  let place = null;
  on(['pointerdown', 'mousedown', 'pointerup'], ({ clientX, clientY }) => {
    pressedAt = performance.now();
    place = [clientX, clientY];
    report('press');
  });
  on(['pointermove'], ({ clientX, clientY }) => {
    if (!place || Math.hypot(clientX - place[0], clientY - place[1]) < 10) return;
    place = null;
    report('move');
  });
  on(['blur'], () => report('blur'));
  // A press arrives before the focus that it moves. A screen reader moves it without one, and the browser then counts the user
  // as active in the page, as after a key.
  const { userActivation } = navigator;
  Object.freeze(UserActivation.prototype);
  let hasKeys = false;
  on(['focus'], () => {
    const wasActive = userActivation.isActive;
    hasKeys = false;
    setTimeout(() => {
      if (!wasActive && userActivation.isActive && !hasKeys) report('press');
      report('focus');
    });
  });
  on(['keydown'], (event) => {
    hasKeys = true;
    if (event.key !== 'Tab') return report('key');
    // The page could otherwise keep the user from going on.
    event.stopImmediatePropagation();
    report('tab');
  });

  // Many pages focus a field when they start, or open a dialog. While the user writes elsewhere, that must not move the focus.
  const focusing = [[HTMLElement, 'focus'], [SVGElement, 'focus'], [HTMLInputElement, 'select'], [HTMLDialogElement, 'show'], [HTMLDialogElement, 'showModal']];
  for (const [{ prototype }, name] of focusing) {
    const call = prototype[name];
    prototype[name] = function (...values) {
      const isElsewhere = !document.hasFocus() && performance.now() - pressedAt > 500;
      if (isElsewhere && name === 'focus') return;
      const { inert } = this;
      this.inert ||= isElsewhere;
      try {
        return call.apply(this, values);
      } finally {
        this.inert = inert;
      }
    };
  }
  window.focus = () => {};
${MEMORY_STORAGE}${more}
})()</script>`;
