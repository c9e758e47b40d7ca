/**
 * The protection around every untrusted page, whoever wrote its document. Together with a sandboxed frame, it keeps the
 * page from the network, from other addresses and from the app.
 */
import { ONLY_OWN_FOCUS } from '@/platform/ownFocus';
import { ONLY_OWN_MESSAGES } from '@/platform/ownMessages';
import { scriptJson } from '@/utils/scriptJson';

export const SANDBOX_CSP = [
  "default-src 'none'",
  "script-src 'unsafe-inline'",
  "style-src 'unsafe-inline'",
  'img-src data: blob:',
  'font-src data:',
  'media-src data: blob:',
  "connect-src 'none'",
  "frame-src 'none'",
  "child-src 'none'",
  "worker-src 'none'",
  "object-src 'none'",
  "form-action 'none'",
  "base-uri 'none'",
  "manifest-src 'none'",
].join('; ');

/** For a page that computes in the background. Workers that the page creates have the same restrictions. */
const CSP_WITH_WORKERS = SANDBOX_CSP.replace("worker-src 'none'", 'worker-src blob:').replace(
  "child-src 'none'",
  'child-src blob:',
);

/** With this directive, the page consults the guard's policy before it runs the script of a "javascript:" address. */
const ASK_GUARD = "require-trusted-types-for 'script'";

const policyOf = (workers: boolean) => (workers ? CSP_WITH_WORKERS : SANDBOX_CSP);

export const IFRAME_SANDBOX = 'allow-scripts';

/** The guard's messages to the app. Each one follows the view's key, which the page never learns. */
export const GUARD_WORDS = {
  started: 'started',
  ended: 'ended',
  press: 'press',
  key: 'key',
  tab: 'tab',
} as const;

/**
 * Runs before the page's own scripts. It keeps references to the globals that it needs, since the page may replace them, and
 * removes what no policy forbids:
 * - peer connections, which can reach any server;
 * - navigation in the history, which moves the app itself in WebKit, and new entries in it, which the browser's Back would
 *   undo before it leaves a screen of the app;
 * - frames within the page, which would have all of these features again. They are removed before their documents load.
 *   The guard wouldn't find them in a shadow root that the HTML parser created, so there are none: see `withoutShadowRoots`.
 * - "javascript:" addresses. WebKit shows their result as a new page without a guard.
 *
 * One way out remains: `<link rel="preconnect">` reveals the names of servers, and browsers apply no policy to it.
 */
const guard = (key: string) => `<script>(() => {
  'use strict';
  document.currentScript.remove();
  for (const name of ['RTCPeerConnection', 'webkitRTCPeerConnection', 'ReactNativeWebView', 'navigation'])
    Reflect.deleteProperty(window, name);
  for (const name of ['back', 'forward', 'go']) History.prototype[name] = () => {};
  History.prototype.pushState = History.prototype.replaceState;

  const pass = (text) => text;
  const passScript = (script, type, target) => (target === 'Location href' ? null : script);
  window.trustedTypes?.createPolicy('default', { createHTML: pass, createScriptURL: pass, createScript: passScript });

  const { apply } = Reflect;
  const { querySelector } = Document.prototype;
  const { querySelector: querySelectorIn } = DocumentFragment.prototype;
  const { remove, attachShadow } = Element.prototype;
  const keepFramesOut = (root, find) =>
    new MutationObserver(() => {
      for (let frame; (frame = apply(find, root, ['iframe, frame, object, embed'])); ) apply(remove, frame, []);
    }).observe(root, { childList: true, subtree: true });
  keepFramesOut(document, querySelector);
  for (const owner of [Element.prototype, CharacterData.prototype, ShadowRoot.prototype, Document])
    for (const name of Object.getOwnPropertyNames(owner)) if (name.endsWith('HTMLUnsafe')) delete owner[name];
  Element.prototype.attachShadow = function (options) {
    const root = apply(attachShadow, this, [options]);
    keepFramesOut(root, querySelectorIn);
    return root;
  };

  ${ONLY_OWN_FOCUS}

  const followLink = (event) => {
    const link = event.composedPath().find((element) => element.matches?.('a[href^="#"], area[href^="#"]'));
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    location.replace(link.getAttribute('href'));
  };
  // Chromium dispatches no submit event in a page that may not send forms.
  const submitForm = (event) => {
    const button = event.target.closest?.('button, input');
    if (event.defaultPrevented || button?.type !== 'submit' || !button.form || button.form.method === 'dialog') return;
    event.preventDefault();
    const { form } = button;
    if (form.noValidate || button.formNoValidate || form.reportValidity())
      form.dispatchEvent(new SubmitEvent('submit', { bubbles: true, cancelable: true, submitter: button }));
  };

  const key = ${scriptJson(key)};
  const app = parent;
  const { postMessage } = app;
  const report = (word) => apply(postMessage, app, [key + word, '*']);
  report('${GUARD_WORDS.started}');
  const { stopImmediatePropagation } = Event.prototype;
  // Messages during unloading have no source: a page could flood the app with them by reloading itself repeatedly.
  let hasEnded = false;
  const keepQuiet = (event) => hasEnded && apply(stopImmediatePropagation, event, []);
  const end = (event) => {
    report('${GUARD_WORDS.ended}');
    hasEnded = true;
    keepQuiet(event);
  };
  const notePress = (event) => event.isTrusted && report('${GUARD_WORDS.press}');
  const noteKey = (event) => event.isTrusted && report(event.key === 'Tab' ? '${GUARD_WORDS.tab}' : '${GUARD_WORDS.key}');

  const { addEventListener: listen, dispatchEvent } = EventTarget.prototype;
  const { Event: PlainEvent } = window;
  const on = (type, listener, capture) => apply(listen, window, [type, listener, capture]);
  let isListening = false;
  const noteListening = () => (isListening = true);
  // Called one by one, because the page may have replaced the methods for iterating.
  const addListeners = () => {
    on('guard', noteListening, true);
    ${ONLY_OWN_MESSAGES}
    on('click', followLink);
    on('click', submitForm);
    on('pagehide', end, true);
    on('visibilitychange', keepQuiet, true);
    on('unload', keepQuiet, true);
    // Browsers trust a click that a script causes through a label, but never one of these events.
    on('mousedown', notePress, true);
    on('pointerup', notePress, true);
    on('keydown', noteKey, true);
  };
  addListeners();
  // A document that is opened again, as by a late document.write, loses all listeners.
  const listenAgain = () => {
    isListening = false;
    apply(dispatchEvent, window, [new PlainEvent('guard')]);
    if (!isListening) addListeners();
  };
  const { join } = Array.prototype;
  const { slice, includes, toLowerCase } = String.prototype;
  let written = '';
  const { open, write, writeln } = Document.prototype;
  Document.prototype.open = function (...args) {
    const opened = apply(open, this, args);
    listenAgain();
    return opened;
  };
  const writing = (writeText) =>
    function (...texts) {
      apply(write, this, ['']);
      listenAgain();
      const text = apply(join, texts, ['']);
      // A template that is written piece by piece could get a shadow root.
      if (apply(includes, apply(toLowerCase, written + text, []), ['<template'])) return;
      written = apply(slice, written + text, [-8]);
      apply(writeText, this, [text]);
    };
  Document.prototype.write = writing(write);
  Document.prototype.writeln = writing(writeln);
})()</script>`;

/** The parser then leaves the content of such templates alone. Pages that need the root also create it by script. */
const withoutShadowRoots = (document: string) => document.replace(/shadowrootmode/gi, 'shadowroot-mode');

/**
 * Puts the policy and the guard before the content of a document, where nothing in it can undo them. The document's own
 * doctype and the start tag of its head are then ignored. The base address keeps links to anchors within the page.
 */
export function walledDocument(document: string, key: string, workers = false): string {
  return [
    '<!doctype html><base href="about:srcdoc">',
    `<meta http-equiv="Content-Security-Policy" content="${policyOf(workers)}; ${ASK_GUARD}">`,
    guard(key),
    withoutShadowRoots(document),
  ].join('');
}

/**
 * The document for a phone's web view. It contains the page in a sandboxed frame, as in browsers, because the web view
 * would open any address to which its page navigates while the app is too busy to refuse. Every message to the app
 * begins with the key, so that it can only come from this document.
 */
export function shellDocument(
  document: string,
  { key, scrolls, dark, workers }: { key: string; scrolls: boolean; dark: boolean; workers?: boolean },
): string {
  return `<!doctype html>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policyOf(workers ?? false)}">
<meta name="viewport" content="width=device-width,initial-scale=1">
<style>
  html, body { height: 100%; margin: 0; overflow: hidden; }
  iframe { display: block; width: 100%; height: 100%; border: 0; }
</style>
<iframe sandbox="${IFRAME_SANDBOX}" referrerpolicy="no-referrer" scrolling="${scrolls ? 'auto' : 'no'}"></iframe>
<script>
  const key = ${scriptJson(key)};
  const frame = document.querySelector('iframe');
  const postToPage = (text) => frame.contentWindow.postMessage(text, '*');
  // A page only has a transparent background in a frame with the same colour scheme.
  const setDark = (dark) => { frame.style.colorScheme = dark ? 'dark' : 'light'; };
  setDark(${dark});
  addEventListener('message', ({ source, data }) => {
    const fromGuard = typeof data === 'string' && data.startsWith(key);
    if (!fromGuard && source !== frame.contentWindow) return;
    if (fromGuard) frame.style.visibility = data === key + '${GUARD_WORDS.ended}' ? 'hidden' : 'visible';
    ReactNativeWebView.postMessage(key + (typeof data === 'string' ? data : JSON.stringify(data)));
  });
  frame.srcdoc = ${scriptJson(walledDocument(document, key, workers))};
</script>`;
}

/** The only addresses that a phone's web view may open. */
export function isAllowedNativeNavigation(url: string): boolean {
  return url === 'about:blank' || url === 'about:srcdoc' || url.startsWith('about:blank#');
}
