/** What the account bar shows of the current user. */
import { t } from '@/text';

const LOCAL_USER_AVATAR = 'local-user';

export function accountBarName({
  displayName,
  email,
  isLocalMode,
}: {
  displayName: string | null | undefined;
  email: string | null | undefined;
  isLocalMode: boolean;
}): string {
  return displayName?.trim() || email?.trim() || t(isLocalMode ? 'i18nFinal.localMode' : 'i18nFinal.account');
}

/** The seed for a generated picture, for users without a picture of their own. */
export function accountBarAvatarId(profileId: string | null | undefined, userId: string | null | undefined) {
  return profileId || userId || LOCAL_USER_AVATAR;
}
