/**
 * What stands around every page that the app doesn't trust, whoever wrote its document. Together with a sandboxed frame
 * it keeps the page from the network, from other addresses and from the app.
 */
import { HEAR_OWN_MESSAGES } from '@/platform/ownMessages';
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

/** For a page that computes aside. A worker made within the page stands behind the same walls. */
const CSP_WITH_WORKERS = SANDBOX_CSP.replace("worker-src 'none'", 'worker-src blob:').replace(
  "child-src 'none'",
  'child-src blob:',
);

/** With it a page that has a `guard` asks the guard's policy before it runs the script of a "javascript:" address. */
const ASK_GUARD = "require-trusted-types-for 'script'";

const policyOf = (workers: boolean) => (workers ? CSP_WITH_WORKERS : SANDBOX_CSP);

export const IFRAME_SANDBOX = 'allow-scripts';

/** What the guard tells the app about its page. Each word follows the view's key, which the page never learns. */
export const GUARD_WORDS = { started: 'started', ended: 'ended', gesture: 'gesture' } as const;

/**
 * Runs before anything of the page and takes away what no policy forbids. It keeps its own references, since the page may
 * replace whatever it finds:
 * - peer connections, which reach any server;
 * - moves in the history, which in WebKit move the app itself, and new steps in it, which the browser's Back would undo
 *   before it leaves a screen of the app;
 * - frames within the page, which would have all of this again. They are removed before their documents load.
 * - "javascript:" addresses. WebKit shows what they give as a new page without a guard.
 *
 * Two ways out remain. The names of servers leak through `<link rel="preconnect">`, which browsers put under no policy.
 * And nothing finds a frame in a closed shadow root that the HTML parser made.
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
  Element.prototype.attachShadow = function (options) {
    const root = apply(attachShadow, this, [options]);
    keepFramesOut(root, querySelectorIn);
    return root;
  };

  const followLink = (event) => {
    const link = event.composedPath().find((element) => element.matches?.('a[href^="#"], area[href^="#"]'));
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    location.replace(link.getAttribute('href'));
  };
  // Chromium keeps the submit event from a page that may not send forms.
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
  const tell = (word) => apply(postMessage, app, [key + word, '*']);
  tell('${GUARD_WORDS.started}');
  const { stopImmediatePropagation } = Event.prototype;
  // What a page says at its end has no source: it could flood the app each time that it loads itself again.
  let hasEnded = false;
  const keepQuiet = (event) => hasEnded && apply(stopImmediatePropagation, event, []);
  const end = (event) => {
    tell('${GUARD_WORDS.ended}');
    hasEnded = true;
    keepQuiet(event);
  };
  const noteGesture = (event) => event.isTrusted && tell('${GUARD_WORDS.gesture}');

  const { addEventListener: listen, dispatchEvent } = EventTarget.prototype;
  const { Event: PlainEvent } = window;
  const hear = (type, listener, capture) => apply(listen, window, [type, listener, capture]);
  let isHeard = false;
  const noteHeard = () => (isHeard = true);
  // One by one: the page may have replaced how lists are gone through.
  const hearAll = () => {
    hear('guard', noteHeard, true);
    ${HEAR_OWN_MESSAGES}
    hear('click', followLink);
    hear('click', submitForm);
    hear('pagehide', end, true);
    hear('visibilitychange', keepQuiet, true);
    hear('unload', keepQuiet, true);
    // The browser trusts a click that a script makes through a label, but never one of these.
    hear('mousedown', noteGesture, true);
    hear('pointerup', noteGesture, true);
    hear('keydown', noteGesture, true);
  };
  hearAll();
  // A document that is opened anew, as by a late write, loses all listeners.
  const hearAgain = () => {
    isHeard = false;
    apply(dispatchEvent, window, [new PlainEvent('guard')]);
    if (!isHeard) hearAll();
  };
  const { open, write, writeln } = Document.prototype;
  Document.prototype.open = function (...args) {
    const opened = apply(open, this, args);
    hearAgain();
    return opened;
  };
  const writing = (writeText) =>
    function (...texts) {
      apply(write, this, ['']);
      hearAgain();
      apply(writeText, this, texts);
    };
  Document.prototype.write = writing(write);
  Document.prototype.writeln = writing(writeln);
})()</script>`;

/**
 * Puts the policy and the guard before all that a document holds, where nothing in it can undo them. Its own doctype and
 * its head's start tag then count for nothing. The base address keeps links to places in the page within the page.
 */
export function walledDocument(document: string, key: string, workers = false): string {
  return [
    '<!doctype html><base href="about:srcdoc">',
    `<meta http-equiv="Content-Security-Policy" content="${policyOf(workers)}; ${ASK_GUARD}">`,
    guard(key),
    document,
  ].join('');
}

/**
 * The document of a phone's web view. It holds the page in a sandboxed frame as browsers do, since such a view opens
 * whatever address its page goes to when the app is too busy to refuse it in time. Every text for the app follows the
 * key, so that it can only come from here.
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
  const tellPage = (text) => frame.contentWindow.postMessage(text, '*');
  // A page keeps a see-through ground only in a frame of its own colour scheme.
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

/** The only addresses that a phone's web view may show. */
export function isAllowedNativeNavigation(url: string): boolean {
  return url === 'about:blank' || url === 'about:srcdoc' || url.startsWith('about:blank#');
}
