/**
 * What the user has filled into the pages of answers, for when such a page is mounted again. It stays in memory, and ends
 * with the account. A page reports no field whose content is hidden.
 */
import { captureAccount } from '@/sync/server/captureAccount';
import { RecentMap } from '@/utils/RecentMap';
import { scriptJson } from '@/utils/scriptJson';

/** The field's place among those of its page, what it is, and its text or whether it is ticked. */
export type PageField = readonly [at: number, kind: string, value: string | boolean];

const MAX_CHARS = 50_000;

const pages = new RecentMap<string, { isSameAccount: () => boolean; fields: readonly PageField[] }>(50);

export function fieldsOf(pageId: string): readonly PageField[] {
  const page = pages.peek(pageId);
  return page?.isSameAccount() ? page.fields : [];
}

export function keepFields(pageId: string, fields: readonly PageField[]): void {
  pages.set(pageId, { isSameAccount: captureAccount(), fields });
}

/** Leaves out what is no field. Returns null for more than any user fills in. */
export function readFields(value: unknown): PageField[] | null {
  if (!Array.isArray(value) || JSON.stringify(value).length > MAX_CHARS) return null;
  return value.flatMap((entry: unknown): PageField[] => {
    const [at, kind, content] = Array.isArray(entry) ? entry : [];
    const isField = typeof at === 'number' && typeof kind === 'string';
    return isField && (typeof content === 'string' || typeof content === 'boolean')
      ? [[at, kind, content]]
      : [];
  });
}

/** The part of the page's script that fills its fields in again, and reports what the user changes. */
export const fieldsScript = (fields: readonly PageField[]) => `

  const FIELDS = ':is(input,textarea,select):not([type=button],[type=submit],[type=reset],[type=image],[type=file],[type=hidden])';
  const fieldsNow = () => [...document.querySelectorAll(FIELDS)];
  const hiddenFields = new WeakSet();
  // Once hidden, always hidden: a button may show what was typed.
  const isHidden = (field) => {
    const words = [field.autocomplete, field.name, field.id, field.placeholder].join(' ');
    const masked = getComputedStyle(field).webkitTextSecurity;
    if (field.type === 'password' || (masked && masked !== 'none') || /pass|pwd|secret|token|credential|one-time|(\\b|_)(otp|pin)(\\b|_)|\\bcc-|cvc|cvv|(api|access|private).?key/i.test(words))
      hiddenFields.add(field);
    return hiddenFields.has(field);
  };
  const isTicked = ({ type }) => type === 'checkbox' || type === 'radio';
  const kindOf = (field) => [field.tagName, field.type, field.name || field.id].join(' ').slice(0, 200);
  const filledIn = new Set();
  const reportFields = () => {
    const all = fieldsNow();
    const shown = [...filledIn].filter((field) => all.includes(field) && !isHidden(field));
    const fields = shown.map((field) => [all.indexOf(field), kindOf(field), isTicked(field) ? field.checked : field.value]);
    say({ type: 'fields', fields });
  };
  for (const kind of ['input', 'change']) {
    addEventListener(kind, ({ isTrusted, target }) => {
      if (!isTrusted || !target.matches?.(FIELDS) || isHidden(target)) return;
      filledIn.add(target);
      reportFields();
    }, true);
  }
  // After the page's own listeners, which may add fields.
  addEventListener('load', () => setTimeout(() => {
    const all = fieldsNow();
    for (const field of all) isHidden(field);
    for (const [at, kind, value] of ${scriptJson(fields)}) {
      const field = all[at];
      if (!field || kindOf(field) !== kind || isHidden(field)) continue;
      if (isTicked(field)) field.checked = value;
      else field.value = value;
      filledIn.add(field);
      for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
    }
  }));`;
