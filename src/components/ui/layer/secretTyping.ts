/**
 * The field for a secret may disappear while the user types into it, as when an agent takes its question back. The rest of
 * the secret must not land in another field, from where Enter would send it.
 */
import { isVisible } from './neighbourFocus';

/** A canvas shows another browser's page, which may ask for a password. */
const SECRET_FIELDS = 'input[type=password], canvas';
/** With these the user ends the secret, and may go on in another field. */
const ENDS = new Set(['Enter', 'Tab', 'Escape']);

/** The field into which the user is typing a secret. */
let field: Element | null = null;

if (typeof document !== 'undefined') {
  const listen = <Name extends keyof DocumentEventMap>(
    name: Name,
    react: (event: DocumentEventMap[Name]) => void,
  ) => document.addEventListener(name, react, { capture: true });

  listen('keydown', ({ target, key, altKey, ctrlKey, metaKey }) => {
    // AltGr types characters, and is reported as Control, then as Control and Alt. On a Mac, Alt types some too.
    const isShortcut = metaKey || (ctrlKey && !altKey && key !== 'Control');
    const leadsBack = altKey && key.startsWith('Arrow');
    if (isShortcut || leadsBack || ENDS.has(key)) field = null;
    else if (target instanceof Element && target.matches(SECRET_FIELDS)) field = target;
  });
  listen('pointerdown', endSecretTyping);
  // Screen readers click without a pointer.
  listen('click', endSecretTyping);
  // Whatever closes or opens meanwhile may pass the focus on. The field for another secret is meant only after the first has
  // been sent, during which it is read-only.
  listen('focusin', ({ target }) => {
    if (!field || isVisible(field) || !(target instanceof HTMLElement)) return;
    const isNext = field.matches('[readonly]') && target.matches(SECRET_FIELDS);
    if (!isNext) target.blur();
  });
}

/** Call this before the same field, mounted again, takes the focus over. */
export function endSecretTyping(): void {
  field = null;
}
