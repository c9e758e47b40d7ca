import { t } from '@/text';
import { hasPassedFor } from '@/utils/otherClocks';
import type { UserQuestion } from './userQuestion';

/** The line under a question: nothing is ever decided for the user, whether in time or too late. */
export function questionCountdownText({ machineId, deadlineAt }: UserQuestion, now: number): string {
  const isOver = hasPassedFor(machineId, deadlineAt, now);
  return t(isOver ? 'i18nSession.decisionExpired' : 'i18nSession.decisionWaiting');
}
