/** A daemon that serves the desktop app's window without being the app's own, and how it differs from that. */
import { z } from 'zod';
import { t } from '@/text';
import { numberOrNull, textOrNull } from '@/utils/lenient';

const SHORT_COMMIT_CHARS = 9;

const ForeignDaemonStatusSchema = z.object({
  pid: numberOrNull,
  runningExe: z.string().catch(''),
  runningVersion: z.string().catch(''),
  runningCommit: textOrNull,
  expectedExe: textOrNull,
  reasons: z.array(z.string()).catch([]),
});

export type ForeignDaemonStatus = z.infer<typeof ForeignDaemonStatusSchema>;

export function readForeignDaemon(answer: unknown): ForeignDaemonStatus | null {
  return ForeignDaemonStatusSchema.safeParse(answer).data ?? null;
}

export function describeForeignDaemon(status: ForeignDaemonStatus) {
  const { pid, runningExe, runningVersion, runningCommit, expectedExe, reasons } = status;
  const commit = runningCommit ? ` (${runningCommit.slice(0, SHORT_COMMIT_CHARS)})` : '';
  const facts: string[] = [];
  if (pid !== null) facts.push(t('common.labelled', { label: t('foreignDaemon.pid'), value: pid }));
  if (runningExe) facts.push(t('common.labelled', { label: t('foreignDaemon.exe'), value: runningExe }));
  facts.push(t('common.labelled', { label: t('foreignDaemon.version'), value: runningVersion + commit }));
  if (expectedExe && reasons.includes('exe'))
    facts.push(t('common.labelled', { label: t('foreignDaemon.expectedExe'), value: expectedExe }));
  return {
    title: t('foreignDaemon.title'),
    body: t('foreignDaemon.body'),
    facts,
    reasons: reasons.map(reasonLabel),
  };
}

function reasonLabel(reason: string): string {
  if (reason === 'exe') return t('foreignDaemon.reasonExe');
  if (reason === 'commit') return t('foreignDaemon.reasonCommit');
  return reason === 'plugins' ? t('foreignDaemon.reasonPlugins') : reason;
}
