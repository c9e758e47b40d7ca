/**
 * A script that must run before anything else in a framed page. Many pages put the focus into a field when they start, while
 * the user may be typing elsewhere. With this script, a page only moves the focus that it has, or after a press.
 */
export const ONLY_OWN_FOCUS = `{
  const { apply } = Reflect;
  const { hasFocus } = Document.prototype;
  const { userActivation } = navigator;
  const restrict = (owner, name) => {
    const move = owner[name];
    owner[name] = function (...args) {
      if (apply(hasFocus, document, []) || userActivation?.isActive) apply(move, this, args);
    };
  };
  for (const owner of [window, HTMLElement.prototype, SVGElement.prototype]) restrict(owner, 'focus');
  for (const { prototype } of [HTMLInputElement, HTMLTextAreaElement]) restrict(prototype, 'select');
}`;
