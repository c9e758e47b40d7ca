/** The message by which the app asks an agent to free disk space. */
import { type DiskPressure, formatGb } from '@/sync/machines/diskPressure';

/** What the machine proposes to delete. */
export type CleanupCandidate = {
  id: string;
  /** "norvo" for the platform's own logs, "external" for the user's files and other programs' caches. */
  owner: 'norvo' | 'external';
  path: string;
  bytes: number;
  /** The size is an estimate. */
  approximate: boolean;
  hint?: string;
};

type RequestLanguage = 'zh' | 'en';

const INSTRUCTIONS: Readonly<Record<RequestLanguage, string>> = {
  zh: '请先统计和建议，按能释放的空间从大到小排。owner=norvo 的是 Norvo 自己的可再生日志，可以用存储页或 `norvo-host-cli storage clean --yes` 清；owner=external 的是我的文件或第三方缓存，删除任何一项前都必须先用 confirm_action 让我确认，不要自动删。',
  en: "Measure and suggest first, largest reclaimable space first. owner=norvo items are Norvo's own regenerable logs and may be cleaned via the Storage page or `norvo-host-cli storage clean --yes`; owner=external items are my files or third-party caches: before deleting any of them you MUST ask me with confirm_action, never delete automatically.",
};

export function buildCleanupRequest(
  pressure: DiskPressure,
  candidates: readonly CleanupCandidate[],
  language: RequestLanguage = 'zh',
): string {
  return [
    requestLine(pressure, language),
    INSTRUCTIONS[language],
    '```json',
    JSON.stringify(payloadOf(pressure, candidates), null, 2),
    '```',
  ].join('\n');
}

function requestLine({ worst }: DiskPressure, language: RequestLanguage): string {
  if (language === 'zh') {
    const subject = worst ? `「${worst.label}」只剩 ${formatGb(worst.freeBytes)}` : '磁盘空间不足';
    return `磁盘空间不足，请帮我清理：${subject}。`;
  }
  const subject = worst ? `"${worst.label}" has only ${formatGb(worst.freeBytes)} left` : 'disk space is low';
  return `Disk space is low, please help me clean up: ${subject}.`;
}

/** Agents read it: its fields and their order are fixed. */
function payloadOf({ level, worst, volumes }: DiskPressure, candidates: readonly CleanupCandidate[]) {
  return {
    type: 'disk-cleanup-request',
    level,
    volume: worst
      ? { label: worst.label, path: worst.path, freeBytes: worst.freeBytes, totalBytes: worst.totalBytes }
      : null,
    volumes: volumes.map(({ label, role, freeBytes, level }) => ({ label, role, freeBytes, level })),
    candidates: candidates.map(({ id, owner, path, bytes, approximate, hint }) => ({
      id,
      owner,
      path,
      bytes,
      approximate,
      hint,
    })),
  };
}
