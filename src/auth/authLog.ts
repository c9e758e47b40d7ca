/** Log lines about credentials. They name outcomes and error texts, never a token or a part of one. */
import { frontendLog, type LogLevel } from '@/utils/tauri';

export function authTrace(message: string, level: LogLevel = 'warn'): void {
  frontendLog(message, level);
}

export function errorText(error: unknown): string {
  // The engine quotes the text that it could not parse, and here that text can hold a token.
  if (error instanceof SyntaxError) return 'unreadable answer';
  return error instanceof Error ? error.message : String(error);
}

export function isoTime(epochMs: number): string {
  const time = new Date(epochMs);
  return Number.isNaN(time.getTime()) ? 'unknown' : time.toISOString();
}
