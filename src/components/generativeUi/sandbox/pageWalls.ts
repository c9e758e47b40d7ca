/**
 * The protection around every untrusted page, whoever wrote its document. Together with a sandboxed frame, it keeps the
 * page from the network, from other addresses and from the app.
 */
import { GUARD_TOOLS } from '@/platform/guardTools';
import { KEYS_ARE_YOURS, ONLY_OWN_FOCUS } from '@/platform/ownFocus';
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

/** A page could otherwise make Chromium look up the server of each link that it writes, whose name can contain anything. */
const NO_LOOKUPS = '<meta http-equiv="x-dns-prefetch-control" content="off">';

const policyOf = (workers: boolean) => (workers ? CSP_WITH_WORKERS : SANDBOX_CSP);

export const IFRAME_SANDBOX = 'allow-scripts';

const FRAMES = 'iframe|frame|fencedframe|object|embed';

/** No text of a page's own can contain any of these, nor what the user pastes or drops into the page. */
const OUTWARD_ELEMENTS = `${FRAMES}|link`;

/**
 * A tag's first attribute of a name counts. Without a value, this one keeps the content of a template from becoming a shadow
 * root that nothing could look into.
 */
const PLAIN_TEMPLATE = '<template shadowrootmode';

/** The guard's messages to the app. Each one follows the view's key, which the page never learns. */
export const GUARD_WORDS = {
  started: 'started',
  ended: 'ended',
  press: 'press',
  key: 'key',
  tab: 'tab',
  took: 'took',
  arrived: 'arrived',
} as const;

/**
 * Chromium connects to the server of a link as soon as it is pressed, whatever becomes of the press. So the address of every
 * website gets a "#" before its host, which makes it invalid, before the next press can come. The page reads it without.
 */
const KILL_LINKS = `
  const { attachShadow, getAttribute } = Element.prototype;
  const attributeOf = methodOf(Element, 'getAttributeNS');
  const setAttribute = methodOf(Element, 'setAttributeNS');
  const remove = methodOf(Element, 'remove');
  const { MutationObserver, URL: Address } = window;
  const observe = methodOf(MutationObserver, 'observe');
  const prevent = methodOf(Event, 'preventDefault');
  const textOf = getterOf(Address, 'href');
  const lengthOf = getterOf(NodeList, 'length');
  const hostAt = (address) =>
    apply(slice, address, [0, 7]) === 'http://' ? 7 : apply(slice, address, [0, 8]) === 'https://' ? 8 : 0;
  const readable = (address) => {
    const at = hostAt(address);
    return at > 0 && address[at] === '#' ? apply(slice, address, [0, at]) + apply(slice, address, [at + 1]) : address;
  };
  const ownPlace = 'https://page/';
  const absolute = (address) => {
    try {
      return new Address(address);
    } catch {
      // Once the page has removed its base address, a server's name can also follow two slashes.
      return new Address(address, ownPlace);
    }
  };
  const kill = (link) => {
    try {
      const address = textOf(absolute(attributeOf(link, null, 'href')));
      const at = hostAt(address);
      if (at === 0 || apply(slice, address, [0, ownPlace.length]) === ownPlace) return;
      const dead = apply(slice, address, [0, at]) + '#' + apply(slice, address, [at]);
      setAttribute(link, null, 'href', dead);
    } catch {
      // It is invalid already.
    }
  };
  // Without a prototype, where the page could put further options, with which the browser refuses to observe.
  const changes = { __proto__: null, subtree: true, childList: true, attributes: true, attributeFilter: ['href'] };
  // The address of a link in a drawing can also come from an animation, or be changed unnoticed. The browser's menu would
  // open it in another tab.
  let hasDrawnLinks = false;
  let menuEvent;
  const watchLinks = (root, query) => {
    const killAll = () => {
      hasDrawnLinks ||= lengthOf(query(root, 'svg a')) > 0;
      // The page has added a link where the menu is about to open.
      if (hasDrawnLinks && menuEvent) prevent(menuEvent);
      const pasted = query(root, '${OUTWARD_ELEMENTS.replaceAll('|', ',')}');
      for (let at = 0; at < lengthOf(pasted); at += 1) remove(pasted[at]);
      const links = query(root, ':is(a,area)[href]');
      for (let at = 0; at < lengthOf(links); at += 1) kill(links[at]);
    };
    observe(new MutationObserver(killAll), root, changes);
  };
  const queryShadow = methodOf(DocumentFragment, 'querySelectorAll');
  watchLinks(document, methodOf(Document, 'querySelectorAll'));
  Element.prototype.attachShadow = function (init) {
    needStack();
    // A copy would not be watched, and a closed one is missing in the paths of events.
    const root = apply(attachShadow, this, [{ ...init, mode: 'open', clonable: false }]);
    watchLinks(root, queryShadow);
    return root;
  };

  Element.prototype.getAttribute = function (name) {
    const value = apply(getAttribute, this, [name]);
    return value === null ? null : readable(value);
  };
  for (const { prototype } of [HTMLAnchorElement, HTMLAreaElement]) {
    const { get, set } = Object.getOwnPropertyDescriptor(prototype, 'href');
    const getReadable = function () {
      return readable(apply(get, this, []));
    };
    Object.defineProperty(prototype, 'href', { get: getReadable, set });
  }

  // The middle button or a held key opens a link in another tab, which no sandbox prevents.
  const matches = methodOf(Element, 'matches');
  const pathOf = methodOf(Event, 'composedPath');
  const signs = ['ctrlKey', 'metaKey', 'shiftKey', 'altKey', 'button'].map((name) => getterOf(MouseEvent, name));
  const preventOn = (links, event) => {
    const path = pathOf(event);
    for (let at = 0; at < path.length; at += 1) {
      try {
        if (matches(path[at], links)) prevent(event);
      } catch {
        // It is no element.
      }
    }
  };
  const keepTab = (event) => {
    for (let at = 0; at < signs.length; at += 1) if (signs[at](event)) return preventOn('a,area,use', event);
  };
  // The menu also opens a picture in another tab, even one that the policy has kept from loading.
  const outsidePicture = 'img:not([src^="data:" i],[src^="blob:" i]),img[srcset],picture img,image,input[type=image]';
  const keepMenu = (event) => {
    menuEvent = event;
    if (hasDrawnLinks) prevent(event);
    else preventOn(outsidePicture, event);
  };`;

/**
 * Runs before the page's own scripts. It keeps references to the globals that it needs, since the page may replace them, and
 * removes what no policy forbids:
 * - peer connections, which can reach any server;
 * - navigation in the history, which moves the app itself in WebKit, and new entries in it, which the browser's Back would
 *   undo before it leaves a screen of the app;
 * - frames within the page, which would have all of these features again, and `<link>`, which asks the network for any
 *   server's name. Wherever a page could create such an element, it gets a `<meta>` instead: see `OUTWARD_ELEMENTS`.
 * - "javascript:" addresses. WebKit shows their result as a new page without a guard.
 *
 * One way out remains: before Chromium refuses to open another page in the frame, it looks up the name of the server and
 * may connect to it. This ends the page, and the user reads why.
 */
const guard = (key: string) => `<script>(() => {
  'use strict';
  document.currentScript.remove();
  ${GUARD_TOOLS}
  for (const name of ['RTCPeerConnection', 'webkitRTCPeerConnection', 'ReactNativeWebView', 'navigation', 'XSLTProcessor'])
    Reflect.deleteProperty(window, name);
  for (const name of ['back', 'forward', 'go']) History.prototype[name] = () => {};
  History.prototype.pushState = History.prototype.replaceState;

  const { join } = Array.prototype;
  const { replace, slice } = String.prototype;
  const { exec } = RegExp.prototype;
  // In XML, a name can have a prefix, which may contain spaces of other scripts, and an entity can contain any tag.
  const outward = /<(?:!entity|(?:[^ \\t\\r\\n\\f<>\\/]*:)?(?:${OUTWARD_ELEMENTS}))(?=[\\s\\/>])/gi;
  const template = /<template(?=[\\s\\/>])/gi;
  // With their own methods, they don't use those that the page may have replaced.
  for (const pattern of [outward, template])
    Object.defineProperties(pattern, Object.getOwnPropertyDescriptors(RegExp.prototype));
  const withoutOutward = (html) => apply(replace, html, [outward, '<meta']);
  const harmless = (html) => apply(replace, withoutOutward(html), [template, '${PLAIN_TEMPLATE}']);
  const harmlessName = (name) => apply(slice, withoutOutward('<' + name + '>'), [1, -1]);

  const pass = (text) => text;
  const passScript = (script, type, target) => (target === 'Location href' ? null : script);
  // The browser asks this policy about all HTML that the page's scripts write. The page can't create one of its own.
  window.trustedTypes?.createPolicy('default', { createHTML: harmless, createScriptURL: pass, createScript: passScript });
  Reflect.deleteProperty(window, 'trustedTypes');

  const change = (owner, name, index, changeText) => {
    const method = owner[name];
    if (!method) return;
    owner[name] = function (...args) {
      // The page may have replaced String, to return something that reads differently the second time.
      // "document.all" equals null, but can have any text.
      if (args[index] !== undefined && args[index] !== null) args[index] = changeText(apply(slice, args[index], [0]));
      return apply(method, this, args);
    };
  };
  // Older browsers have no such policies, and those that have them don't apply them to methods such as setHTML and parseHTML.
  // Those that stream could get the name of a tag piece by piece.
  const writers = [Element, CharacterData, DocumentType, DocumentFragment, ShadowRoot, Document];
  for (const owner of [...writers.map(({ prototype }) => prototype), Document])
    for (const name of Object.getOwnPropertyNames(owner)) {
      if (/^stream.*HTML/.test(name)) Reflect.deleteProperty(owner, name);
      else if (/^(?:set|parse|append|prepend|before|after|replaceWith)HTML/.test(name)) change(owner, name, 0, harmless);
    }
  for (const owner of [Element.prototype, ShadowRoot.prototype])
    for (const name of ['innerHTML', 'outerHTML']) {
      const { set } = Object.getOwnPropertyDescriptor(owner, name) ?? {};
      const setHarmless = function (html) {
        apply(set, this, [html === null ? '' : harmless(String(html))]);
      };
      if (set) Object.defineProperty(owner, name, { set: setHarmless });
    }
  change(Element.prototype, 'insertAdjacentHTML', 1, harmless);
  change(Range.prototype, 'createContextualFragment', 0, harmless);
  change(DOMParser.prototype, 'parseFromString', 0, harmless);
  change(Document.prototype, 'execCommand', 2, harmless);
  // Wherever the user drops an address, the browser opens it.
  const harmlessType = (type) => (apply(exec, /^\\s*(?:url|text\\/uri-list|downloadurl)/i, [type]) ? 'text/plain' : type);
  change(DataTransfer.prototype, 'setData', 0, harmlessType);
  change(DataTransfer.prototype, 'getData', 0, harmlessType);
  change(DataTransferItemList.prototype, 'add', 1, harmlessType);
  change(Document.prototype, 'createElement', 0, harmlessName);
  change(Document.prototype, 'createElementNS', 1, harmlessName);
  change(DOMImplementation.prototype, 'createDocument', 1, harmlessName);
  const { define } = CustomElementRegistry.prototype;
  CustomElementRegistry.prototype.define = function (name, constructor, options) {
    const base = options?.extends;
    // Without a prototype, from which the browser would read what is missing.
    const own = { __proto__: null, extends: base == null ? undefined : harmlessName(String(base)) };
    apply(define, this, [name, constructor, own]);
  };

  ${KILL_LINKS}

  const key = ${scriptJson(key)};
  const { postMessage } = app;
  const report = (word) => apply(postMessage, app, [key + word, '*']);
  ${ONLY_OWN_FOCUS}

  const transferOf = getterOf(InputEvent, 'dataTransfer');
  const getData = methodOf(DataTransfer, 'getData');
  // The page could keep a frame that is only removed later, and connect to any server by giving it an address.
  const keepFramesOut = (event) => {
    const transfer = event.isTrusted && transferOf(event);
    const html = transfer ? getData(transfer, 'text/html') : '';
    if (!apply(exec, /<(?:${FRAMES})(?=[\\s\\/>])/i, [html])) return;
    prevent(event);
    let isInserted = false;
    event.preventDefault = () => (isInserted = true);
    const [range] = event.getTargetRanges();
    setTimeout(() => {
      // Some editors insert the content themselves.
      if (isInserted) return;
      const { body } = new DOMParser().parseFromString(html, 'text/html');
      for (const element of body.querySelectorAll('*')) {
        // As when the browser pastes, nothing in the content may run.
        if (element.matches('script, style, meta')) element.remove();
        for (const name of element.getAttributeNames()) if (/^on/i.test(name)) element.removeAttribute(name);
      }
      if (range) getSelection().setBaseAndExtent(range.startContainer, range.startOffset, range.endContainer, range.endOffset);
      document.execCommand('insertHTML', false, body.innerHTML);
    });
  };

  const followLink = (event) => {
    // In a drawing, the address can also have a prefix, or come from an animation.
    const link = event.composedPath().find((element) => element.matches?.('a[href], area[href], svg a'));
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    const address = link.getAttribute('href') ?? link.getAttribute('xlink:href');
    // A document that is opened again has lost its base address.
    if (address?.startsWith('#')) location.replace('about:srcdoc' + address);
  };
  // Chromium dispatches no submit event in a page that may not send forms.
  const submit = (form, submitter) => {
    if (form.noValidate || submitter?.formNoValidate || form.reportValidity())
      form.dispatchEvent(new SubmitEvent('submit', { bubbles: true, cancelable: true, submitter }));
  };
  HTMLFormElement.prototype.requestSubmit = function (submitter) {
    submit(this, submitter);
  };
  const submitByButton = (event) => {
    // Outside of a web component, the target of the event is only the component.
    const button = event.composedPath().find((element) => element.matches?.('button, input'));
    if (event.defaultPrevented || button?.type !== 'submit' || !button.form || button.form.method === 'dialog') return;
    event.preventDefault();
    submit(button.form, button);
  };
  // Without a button, Enter in its only field submits a form.
  const noField = ['hidden', 'checkbox', 'radio', 'range', 'color', 'file', 'button', 'reset'];
  const submitByEnter = (event) => {
    const [field] = event.composedPath();
    if (event.key !== 'Enter' || event.defaultPrevented || !field.matches?.('input') || !field.form) return;
    const { form } = field;
    const fields = [...form.elements].filter((part) => part.matches('input, button') && !noField.includes(part.type));
    if (fields.length !== 1) return;
    let isSubmitted = false;
    form.addEventListener('submit', () => (isSubmitted = true), { capture: true, once: true });
    // Other browsers dispatch the event themselves.
    setTimeout(() => isSubmitted || submit(form));
  };

  report('${GUARD_WORDS.started}');
  const stop = methodOf(Event, 'stopImmediatePropagation');
  // Messages during unloading have no source: a page could flood the app with them by reloading itself repeatedly.
  let hasEnded = false;
  const keepQuiet = (event) => hasEnded && stop(event);
  const end = (event) => {
    report('${GUARD_WORDS.ended}');
    hasEnded = true;
    keepQuiet(event);
  };

  ${ONLY_OWN_MESSAGES}
  on('beforeinput', keepFramesOut);
  on('click', followLink, false);
  on('click', keepTab);
  on('auxclick', keepTab);
  on('contextmenu', keepMenu);
  on('click', submitByButton, false);
  on('keypress', submitByEnter, false);
  on('pagehide', end);
  on('visibilitychange', keepQuiet);
  on('unload', keepQuiet);

  let unfinished = '';
  const writing = (writeText) =>
    function (...texts) {
      const text = unfinished + apply(join, texts, ['']);
      // The name of a tag could be written piece by piece.
      unfinished = apply(exec, /<[a-z]*$/i, [text])?.[0] ?? '';
      apply(writeText, this, [harmless(apply(slice, text, [0, text.length - unfinished.length]))]);
    };
  for (const name of ['write', 'writeln']) Document.prototype[name] = writing(Document.prototype[name]);
})()</script>`;

const OUTWARD_TAG = new RegExp(`<(?:${OUTWARD_ELEMENTS})(?=[\\s/>])`, 'gi');

/**
 * In scripts, the first letter of a name is escaped, which changes neither strings nor variables. Where a script only seems to
 * begin, the browser sees no tag either.
 */
const withoutOutwardTags = (document: string) =>
  (/shadowrootmode/i.test(document) ? document.replace(/<template(?=[\s/>])/gi, PLAIN_TEMPLATE) : document)
    .split(/(?=<\/?script)/i)
    .map((part) => {
      const isScript = /^<script/i.test(part);
      return part.replace(OUTWARD_TAG, ([, letter = '', ...rest]) =>
        isScript ? `<\\u00${letter.charCodeAt(0).toString(16)}${rest.join('')}` : '<meta',
      );
    })
    .join('');

/**
 * Puts the policy and the guard before the content of a document, where nothing in it can undo them. The document's own
 * doctype and the start tag of its head are then ignored. The base address keeps links to anchors within the page.
 */
export function walledDocument(document: string, key: string, workers = false): string {
  return [
    `<!doctype html><base href="about:srcdoc">${NO_LOOKUPS}`,
    `<meta http-equiv="Content-Security-Policy" content="${policyOf(workers)}; ${ASK_GUARD}">`,
    guard(key),
    withoutOutwardTags(document),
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
  let isVisited = false;
  addEventListener('message', ({ source, data }) => {
    const fromGuard = typeof data === 'string' && data.startsWith(key);
    if (!fromGuard && source !== frame.contentWindow) return;
    // A busy page reports the age of a press, too.
    const word = fromGuard ? data.slice(key.length).split(' ')[0] : '';
    const isArrival = word === '${GUARD_WORDS.press}' || word === '${GUARD_WORDS.arrived}';
    // After a stay in another app, the user is back where they were.
    if (isArrival || (word === '${GUARD_WORDS.took}' && isVisited)) postToPage('${KEYS_ARE_YOURS}');
    isVisited ||= isArrival || word === '${GUARD_WORDS.key}' || word === '${GUARD_WORDS.tab}';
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
