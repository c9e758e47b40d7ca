/** Notices that a live stream shows in place of text. They are sent as text, with their data encoded in it. */
import { z } from 'zod';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { parseJson } from '@/utils/json';

const NOTICE_PREFIX = '\u0000norvo-notice:';

const number = z.number().catch(0);

const RetrySchema = z.object({
  attempt: number,
  max_attempts: number,
  delay_ms: number,
  message: z.string().catch(''),
});

const NoticeSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('executor'), message: z.string(), recoverable: z.boolean() }),
  z.object({ kind: z.literal('retry'), retry: RetrySchema }),
]);

/** @param recoverable the user can fix the error and continue */
export function executorNotice(message: string, recoverable = false): string {
  return encode({ kind: 'executor', message, recoverable });
}

/** @param retry the agent's record of a retry, as received */
export function retryNotice(retry: unknown): string {
  return encode({ kind: 'retry', retry });
}

export function runtimeNoticeText(text: string): string {
  const notice = decode(text);
  switch (notice?.kind) {
    case undefined:
      return text;
    case 'executor':
      return notice.recoverable
        ? t('i18nFinal.recoverableError', { message: notice.message })
        : notice.message;
    case 'retry': {
      const { attempt, max_attempts: total, delay_ms, message } = notice.retry;
      const reason = message.trim();
      return t('i18nFinal.retryNotice', {
        attempt,
        total,
        reason: reason && ` (${reason})`,
        delay: delayText(delay_ms),
      });
    }
  }
}

function delayText(ms: number): string {
  if (ms < 1000) return t('i18nFinal.retryMilliseconds', { value: ms });
  return t('i18nFinal.retrySeconds', { value: formatNumber(ms / 1000, ms % 1000 === 0 ? 0 : 1) });
}

function encode(notice: object): string {
  return NOTICE_PREFIX + JSON.stringify(notice);
}

function decode(text: string): z.infer<typeof NoticeSchema> | undefined {
  if (!text.startsWith(NOTICE_PREFIX)) return undefined;
  // A damaged notice is shown as it was received.
  return NoticeSchema.safeParse(parseJson(text.slice(NOTICE_PREFIX.length))).data;
}
