/**
 * Tells whether the user is typing something secret, in whichever field. Framed pages don't exist meanwhile, because their
 * scripts could take the focus: hiding a frame, covering it and `inert` don't prevent that, and the next key would be theirs.
 */
import { useSyncExternalStore } from 'react';
import { createListeners } from '@/utils/listeners';

const SECRET_FIELDS = 'input[type=password], [data-secret]';
/** How often to look whether the user has left the field. Not at once, since the next field is often secret, too. */
const LOOK_MS = 500;

const changes = createListeners('secretTyping', { mergesSame: true });
let isTyping = false;

function look(): void {
  const wasTyping = isTyping;
  // The field keeps the focus while the user is in another window, as for copying the secret.
  isTyping = document.activeElement?.matches(SECRET_FIELDS) ?? false;
  if (isTyping) setTimeout(look, LOOK_MS);
  if (isTyping !== wasTyping) changes.emit();
}

// Not on phones.
if (typeof document !== 'undefined') {
  document.addEventListener('focusin', () => isTyping || look(), true);
  look();
}

export function useIsSecretTyped(): boolean {
  return useSyncExternalStore(
    changes.subscribe,
    () => isTyping,
    () => isTyping,
  );
}
