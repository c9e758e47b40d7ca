import { t } from '@/text';

export type ProfileCardModel = { title: string; subtitle: string | null };

export function settingsProfileCardModel({
  signedIn,
  displayName,
  email,
  bio,
}: {
  signedIn: boolean;
  displayName: string | null | undefined;
  email: string | null | undefined;
  bio: string | null | undefined;
}): ProfileCardModel {
  if (!signedIn) return { title: t('i18nFinal.signedOut'), subtitle: t('i18nFinal.signInHint') };
  return {
    title: displayName?.trim() || email?.trim() || t('i18nFinal.signedIn'),
    subtitle: bio?.trim() || null,
  };
}
