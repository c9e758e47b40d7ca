/**
 * A script that must run before anything else in a framed page. Every page can post to its neighbours (`top[0].postMessage`),
 * and few look who a message is from: a forged one would pass for the app's. This page then hears only the app, itself,
 * and the frames and windows that it has opened.
 */
export const HEAR_OWN_MESSAGES = `{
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
