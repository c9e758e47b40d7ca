/**
 * The words that users have typed into the forms of agents and not sent yet. They are in memory only, so a browser asks
 * before it reloads.
 */
import { askBeforeLeaving } from '@/platform/reloadApp';
import { captureAccount } from '@/sync/server/captureAccount';

/** By the places of the fields, with a function that says whether their account is still signed in. */
const unsent = new Map<string, () => boolean>();
askBeforeLeaving(() => [...unsent.values()].some((isSameAccount) => isSameAccount()));

export function noteWords(place: string, text: string): void {
  if (text.trim()) unsent.set(place, captureAccount());
  else unsent.delete(place);
}

/** `form` is what the places of its fields begin with. */
export function noteSent(form: string): void {
  for (const place of unsent.keys()) if (place.startsWith(`${form} `)) unsent.delete(place);
}
