/** Lets the user answer a persona's notification by typing into it. */
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { setNotificationCategory } from '@/platform/notifications';
import { useShareReplyNotifications } from '@/sync/share/shareReplyNotifications';
import { t, useLanguage } from '@/text';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { WOBBA_REPLY_ACTION_OPEN, WOBBA_REPLY_ACTION_REPLY, WOBBA_REPLY_CATEGORY } from './wobbaReply';

/**
 * Renders nothing: its hooks do the work, so language and sign-in changes are followed only while
 * it is mounted.
 */
export function WatchCompanionSync() {
  const language = useLanguage();
  const { isAuthenticated, isLocalMode } = useAuth();
  // The hook has to run on every render, so signed-out users and local mode are passed in as false
  // instead of skipping the call.
  useShareReplyNotifications(isAuthenticated && !isLocalMode);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts follow the language
  useEffect(registerWobbaReplyCategory, [language]);
  return null;
}

/**
 * Fits directly as an effect because it returns nothing; a returned promise would be taken for a
 * cleanup function. `t` resolves the titles at the call, so another language needs another
 * registration.
 */
function registerWobbaReplyCategory(): void {
  setNotificationCategory(WOBBA_REPLY_CATEGORY, [
    {
      id: WOBBA_REPLY_ACTION_REPLY,
      title: t('i18nWobba.reply'),
      opensApp: false,
      textInput: { sendTitle: t('i18nWobba.send'), placeholder: t('i18nWobba.replyWobba') },
    },
    { id: WOBBA_REPLY_ACTION_OPEN, title: t('i18nWobba.open'), opensApp: true },
  ]).catch((error) => frontendLog(`[companion] category setup failed: ${errorText(error)}`, 'warn'));
}
