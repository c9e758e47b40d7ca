/** The address of a session file's preview, there and back. */
import { decodeFilePath } from '@/components/tools/filePathParam';

export function sessionFileHref(sessionId: string, encodedPath: string, group?: string): string {
  return `/session/${sessionId}/file?path=${encodedPath}${group ? `&group=${encodeURIComponent(group)}` : ''}`;
}

export function filePathOfHref(href: string): string {
  return decodeFilePath(/[?&]path=([^&]*)/.exec(href)?.[1] ?? '');
}
