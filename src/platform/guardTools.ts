/**
 * The beginning of every script that protects a framed page. The page runs in the same window as its guard, and may replace
 * any method, getter and global. So a guard takes what it needs from the browser before the page begins. Later, it also does
 * without loops over iterators, and without options or elements that could come from a prototype.
 *
 * Provides `apply`, `getterOf(Event, 'target')(event)`, `methodOf(Event, 'preventDefault')(event)`, the window `app`, `on`, which
 * adds a listener to the page's window before any of the page's own, and `needStack`.
 */
export const GUARD_TOOLS = `
  const { apply } = Reflect;
  const getterOf = ({ prototype }, name) => {
    const { get } = Object.getOwnPropertyDescriptor(prototype, name);
    return (object) => apply(get, object, []);
  };
  const methodOf = ({ prototype }, name) => {
    const method = prototype[name];
    return (object, ...args) => apply(method, object, args);
  };
  // Begins a method that must run whole or not at all: the page could call it when the stack has room for its first half only.
  const needStack = (calls = 100) => (calls > 0 ? 1 + needStack(calls - 1) : 0);
  const app = parent;
  const listeners = [];
  const listen = methodOf(EventTarget, 'addEventListener');
  const on = (type, listener, capture = true) => {
    listeners.push({ type, listener, capture });
    listen(window, type, listener, capture);
  };

  // A document that is opened again, as by a late document.write, loses all listeners.
  {
    const { Event: PlainEvent } = window;
    const dispatch = methodOf(EventTarget, 'dispatchEvent');
    const empty = methodOf(Document, 'replaceChildren');
    const firstChildOf = getterOf(Node, 'firstChild');
    const { open, write } = Document.prototype;
    let isListening = false;
    on('guard', () => (isListening = true));
    const listenAgain = () => {
      isListening = false;
      dispatch(window, new PlainEvent('guard'));
      if (isListening) return;
      // The page's custom elements hear that they are removed, and could add listeners before these. Opening the document
      // once more, now without any element, removes those listeners, too.
      do {
        empty(document);
      } while (firstChildOf(document));
      apply(open, document, []);
      for (let at = 0; at < listeners.length; at += 1) {
        const { type, listener, capture } = listeners[at];
        listen(window, type, listener, capture);
      }
    };
    Document.prototype.open = function (...args) {
      needStack();
      const opened = apply(open, this, args);
      listenAgain();
      return opened;
    };
    for (const name of ['write', 'writeln']) {
      const writeText = Document.prototype[name];
      Document.prototype[name] = function (...texts) {
        needStack();
        apply(write, this, ['']);
        listenAgain();
        apply(writeText, this, texts);
      };
    }
  }`;
