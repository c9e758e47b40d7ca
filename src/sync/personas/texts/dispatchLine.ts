/** The words on the line of a thread that a persona has started. */
import { type TextKey, t } from '@/text';
import type { WobbaThreadStatus } from '../wobbaRecords';
import { threadTitleFromText } from './threadTitle';

const WOBBA_STATUS_LABEL = {
  running: 'i18nWobba.inProgress',
  waiting: 'i18nWobba.waiting',
  done: 'i18nWobba.completed',
  failed: 'i18nWobba.failed',
  stopped: 'i18nWobba.stopped',
} as const satisfies Record<WobbaThreadStatus, TextKey>;

export function threadLineLabel(line: { title: string; status: WobbaThreadStatus; label?: string }): string {
  return t('i18nWobba.threadLine', {
    title: threadTitleFromText(line.title) || t('i18nWobba.unnamed'),
    status: line.label ?? t(WOBBA_STATUS_LABEL[line.status]),
  });
}
