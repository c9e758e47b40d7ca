/**
 * The protection around every untrusted page. Together with a sandboxed frame, and with the policy of the app's own page,
 * it keeps the page from the network, from other addresses and from the app.
 */
import { pageScript } from '@/platform/pageScript';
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

/** The browser then asks the first script of the page before it runs the script of a "javascript:" address. */
const ASK_PAGE_SCRIPT = "require-trusted-types-for 'script'";

const policyOf = (workers: boolean) => (workers ? CSP_WITH_WORKERS : SANDBOX_CSP);

export const IFRAME_SANDBOX = 'allow-scripts';

/**
 * Links lead only to places within the page, and none to another tab. Chromium dispatches no submit event in a page that may
 * not send forms, so the page gets its own. In a web component, the target of an event is only the component.
 */
const LINKS_AND_FORMS = `
  // No policy forbids peer connections. A frame within the page would still have them, so it is removed before it loads. Only
  // within a shadow root that is written as a template it stays.
  delete window.RTCPeerConnection;
  const keepFramesOut = (root) => {
    const remove = () => root.querySelectorAll('iframe, frame, object, embed').forEach((frame) => frame.remove());
    new MutationObserver(remove).observe(root, { childList: true, subtree: true });
  };
  keepFramesOut(document);
  const { attachShadow } = Element.prototype;
  Element.prototype.attachShadow = function (options) {
    const root = attachShadow.call(this, options);
    keepFramesOut(root);
    return root;
  };
  // The browser's Back would otherwise lead through the places in the page.
  History.prototype.pushState = History.prototype.replaceState;
  // A "javascript:" address would replace the page with one that doesn't begin with this script.
  window.trustedTypes?.createPolicy('default', {
    createHTML: (html) => html,
    createScriptURL: (url) => url,
    createScript: (script, _type, target) => (target === 'Location href' ? null : script),
  });
  // In WebKit, a page could otherwise take the app itself back.
  for (const name of ['back', 'forward', 'go']) History.prototype[name] = () => {};
  const partOf = (event, selector) => event.composedPath().find((element) => element.matches?.(selector));
  const submit = (form, submitter) => {
    if (!form.noValidate && !submitter?.formNoValidate && !form.reportValidity()) return;
    const event = new SubmitEvent('submit', { bubbles: true, cancelable: true, submitter });
    const closesDialog = (submitter?.formMethod || form.method) === 'dialog';
    if (form.dispatchEvent(event) && closesDialog) form.closest('dialog')?.close(submitter?.value);
  };
  HTMLFormElement.prototype.requestSubmit = function (submitter) {
    submit(this, submitter);
  };
  for (const type of ['click', 'auxclick']) addEventListener(type, (event) => {
    const opensTab = event.button > 0 || event.ctrlKey || event.metaKey || event.shiftKey;
    if (opensTab && !partOf(event, 'input')) event.preventDefault();
  }, true);
  addEventListener('click', (event) => {
    if (event.defaultPrevented) return;
    const link = partOf(event, 'a, area');
    const button = partOf(event, 'button, input');
    if (link) {
      event.preventDefault();
      const place = link.getAttribute('href');
      if (place?.startsWith('#')) location.replace('about:srcdoc' + place);
    } else if (button?.type === 'submit' && button.form) {
      event.preventDefault();
      submit(button.form, button);
    }
  });
  addEventListener('keypress', (event) => {
    const field = partOf(event, 'input:not([type=button], [type=reset])');
    if (event.key !== 'Enter' || event.defaultPrevented || !field?.form) return;
    // The browser itself presses the button of a form.
    if ([...field.form.elements].some(({ type }) => type === 'submit')) return;
    event.preventDefault();
    submit(field.form);
  });`;

/** Puts the policy before the content of a document, where nothing in it can undo it. */
export function walledDocument(document: string, key: string, workers = false): string {
  return [
    '<!doctype html><base href="about:srcdoc">',
    `<meta http-equiv="Content-Security-Policy" content="${policyOf(workers)}; ${ASK_PAGE_SCRIPT}">`,
    pageScript(key, LINKS_AND_FORMS),
    document,
  ].join('');
}

/**
 * The document for a phone's web view. It contains the page in a sandboxed frame, as in browsers, because the web view
 * would open any address to which its page navigates while the app is too busy to refuse.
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
    // The window that has sent a page's last word no longer exists.
    const isWord = String(data).startsWith(key);
    if (isWord) frame.style.visibility = data === key + 'ended' ? 'hidden' : 'visible';
    if (isWord || source === frame.contentWindow)
      ReactNativeWebView.postMessage(key + (typeof data === 'string' ? data : JSON.stringify(data)));
  });
  frame.srcdoc = ${scriptJson(walledDocument(document, key, workers))};
</script>`;
}

/** The only addresses that a phone's web view may open. */
export function isAllowedNativeNavigation(url: string): boolean {
  return url === 'about:blank' || url === 'about:srcdoc' || url.startsWith('about:blank#');
}
