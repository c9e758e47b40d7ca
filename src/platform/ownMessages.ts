/**
 * A script that must run before anything else in a framed page, save for `GUARD_TOOLS`. Any page can post messages to its
 * neighbours (`top[0].postMessage`), and few pages check the sender, so a forged message would pass for the app's. With this
 * script, a page only receives messages of the app, of itself, and of frames and windows that it has opened.
 */
export const ONLY_OWN_MESSAGES = `{
  const isWithinPage = (frame) => {
    while (frame && frame !== window && frame !== frame.parent) frame = frame.parent;
    return frame === window;
  };
  const sourceOf = getterOf(MessageEvent, 'source');
  const stop = methodOf(Event, 'stopImmediatePropagation');
  on('message', (event) => {
    if (!event.isTrusted) return;
    const source = sourceOf(event);
    if (source !== app && !isWithinPage(source) && !isWithinPage(source?.top?.opener)) stop(event);
  });
}`;
