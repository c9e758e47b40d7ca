/**
 * For forms that edit what others can change too, such as another window. Only the fields that the user has changed are
 * saved, and none that is newer unasked.
 */
import { Modal } from '@/modal/modalManager';
import { t } from '@/text';
import { plainDataEqual } from '@/utils/plainDataEqual';

/** Each edited field as the user has typed it, and as it was before. */
export type EditedFields<Form> = { typed: Partial<Form>; before: Partial<Form> };

export const NOTHING_EDITED = { typed: {}, before: {} };

/** `shown` is what the form shows for the fields that were not edited. */
export function editField<Form extends object>(
  { typed, before }: EditedFields<Form>,
  shown: Form,
  change: Partial<Form>,
): EditedFields<Form> {
  return {
    typed: { ...typed, ...change },
    before: { ...fieldsOf(shown, (field) => field in change), ...before },
  };
}

/** The fields that the user has really changed. One that was changed back follows the others' changes again. */
export function changedFields<Form extends object>({ typed, before }: EditedFields<Form>): Partial<Form> {
  return fieldsOf(typed, (field) => !plainDataEqual(typed[field], before[field]));
}

/** What is left once `saved` was saved, if the user has typed more meanwhile. */
export function editedSince<Form extends object>(
  { typed, before }: EditedFields<Form>,
  saved: EditedFields<Form>,
): EditedFields<Form> {
  return { typed, before: { ...before, ...changedFields(saved) } };
}

/** Of the changed fields, the ones that somebody else has changed meanwhile, as they are `now`. */
export function newerFields<Form extends object>(edited: EditedFields<Form>, now: Form): Partial<Form> {
  const changed = changedFields(edited);
  return fieldsOf(
    now,
    (field) =>
      field in changed &&
      !plainDataEqual(now[field], edited.before[field]) &&
      !plainDataEqual(now[field], changed[field]),
  );
}

/** Asks before newer texts are replaced, and shows them. Resolves with whether to go on. */
export async function mayReplaceNewer(texts: readonly string[]): Promise<boolean> {
  if (texts.length === 0) return true;
  const question = [t('i18nSettings.replaceNewer'), ...texts].join('\n\n');
  return Modal.confirm(t('i18nSettings.replaceNewerTitle'), question, {
    confirmText: t('settingsUi.overwrite'),
    destructive: true,
  });
}

function fieldsOf<Form extends object>(form: Form, isMeant: (field: keyof Form) => boolean): Partial<Form> {
  const fields: Partial<Form> = {};
  for (const field in form) if (isMeant(field)) fields[field] = form[field];
  return fields;
}
