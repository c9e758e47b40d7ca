/** What a reload of the page would cost the user. Ask `reloadWouldLose` before reloading without being asked to. */
import { isAppReloading } from './reloadApp';
import { watchTyping } from './typing';

type TextField = HTMLInputElement | HTMLTextAreaElement;

/** Long enough that nobody is in the middle of a sentence, whose next letters would be lost while the page loads. */
const TYPING_PAUSE_MS = 2_000;

const checks: (() => boolean)[] = [];
const typedInto = new WeakSet<Element>();
let lastTypedAt = Number.NEGATIVE_INFINITY;
let changesUnderWay = 0;

watchTyping((field) => {
  lastTypedAt = performance.now();
  if (field) typedInto.add(field);
});

/** For state that lives in memory only, such as a call. The check runs when a reload is considered. */
export function noteReloadLoss(check: () => boolean): void {
  checks.push(check);
}

/** Where the user closes or reloads the page, the browser asks first. */
export function askBeforeLeaving(wouldLose: () => boolean): void {
  if (typeof document === 'undefined') return;
  window.addEventListener('beforeunload', (event) => {
    if (!isAppReloading() && wouldLose()) event.preventDefault();
  });
}

/** A page that reloads before the answer to a change has come never learns what became of it. */
export function changeUnderWay<Answer>(answer: Promise<Answer>): Promise<Answer> {
  changesUnderWay += 1;
  const settle = () => {
    changesUnderWay -= 1;
  };
  answer.then(settle, settle);
  return answer;
}

export function reloadWouldLose(): boolean {
  return (
    changesUnderWay > 0 ||
    performance.now() - lastTypedAt < TYPING_PAUSE_MS ||
    checks.some((check) => check()) ||
    [...document.querySelectorAll<TextField>('input, textarea')].some(holdsTypedWords)
  );
}

/** The words in a conversation's composer are saved as its draft. */
function holdsTypedWords(field: TextField): boolean {
  return typedInto.has(field) && field.value.trim() !== '' && field.dataset.testid !== 'chat-composer';
}
