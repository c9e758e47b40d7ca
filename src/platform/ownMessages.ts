/**
 * A script that must run before anything else in a framed page. Any page can post messages to its neighbours
 * (`top[0].postMessage`), and few pages check the sender, so a forged message would pass for the app's. With this
 * script, a page only receives messages of the app, of itself, and of frames and windows that it has opened.
 */
export const ONLY_OWN_MESSAGES = `{
  const app = parent;
  const isWithinPage = (frame) => {
    while (frame && frame !== window && frame !== frame.parent) frame = frame.parent;
    return frame === window;
  };
  addEventListener('message', (event) => {
    const { isTrusted, source } = event;
    if (!isTrusted || source === app || isWithinPage(source) || isWithinPage(source?.top?.opener)) return;
    event.stopImmediatePropagation();
  }, true);
}`;
