/** Log lines about credentials. They name outcomes and error texts, never a token or a part of one. */
import { frontendLog, type LogLevel } from '@/utils/tauri';

export function authTrace(message: string, level: LogLevel = 'warn'): void {
  frontendLog(message, level);
}

export function isoTime(epochMs: number): string {
  const time = new Date(epochMs);
  return Number.isNaN(time.getTime()) ? 'unknown' : time.toISOString();
}
