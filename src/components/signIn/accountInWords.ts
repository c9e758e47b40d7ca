import { getDisplayName, type Profile } from '@/sync/settings/profile';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';

/** The account's name with its email address, since several accounts may have the same name. */
export function accountInWords(profile: Profile): string | null {
  const name = getDisplayName(profile);
  const { email } = profile;
  return name && email && name !== email ? t('common.withNote', { text: name, note: email }) : name;
}

/** A question that lets another device into the account, with the account that it is about. */
export function withAccount(question: string): string {
  const account = accountInWords(storage.getState().profile);
  if (!account) return question;
  return `${question}\n\n${t('common.labelled', { label: t('terminal.account'), value: account })}`;
}
