import { t } from '@/text';

/** The line under a question: nothing is ever decided for the user, whether in time or too late. */
export function questionCountdownText({ deadlineAt }: { deadlineAt: number }, now: number): string {
  return t(deadlineAt <= now ? 'i18nSession.decisionExpired' : 'i18nSession.decisionWaiting');
}
