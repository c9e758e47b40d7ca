/** The addresses of previews, there and back. */
import { decodeFilePath } from '@/components/tools/filePathParam';

type AttachmentAddress = { name: string; fileId?: string; sourceKey?: string; group?: string };

const ATTACHMENT_ROUTE = '/file-preview?';

export function sessionFileHref(sessionId: string, encodedPath: string, group?: string): string {
  return `/session/${sessionId}/file?path=${encodedPath}${group ? `&group=${encodeURIComponent(group)}` : ''}`;
}

export function filePathOfHref(href: string): string {
  return decodeFilePath(/[?&]path=([^&]*)/.exec(href)?.[1] ?? '');
}

export function attachmentFileHref({ name, fileId, sourceKey, group }: AttachmentAddress): string {
  const parameters = { name, fileId, sourceKey, group };
  const present = Object.entries(parameters).flatMap(([key, value]) => (value ? [[key, value]] : []));
  return ATTACHMENT_ROUTE + new URLSearchParams(present);
}

/** Null for the address of another preview. */
export function attachmentOfHref(href: string): AttachmentAddress | null {
  if (!href.startsWith(ATTACHMENT_ROUTE)) return null;
  const { name = '', ...rest } = Object.fromEntries(new URLSearchParams(href.slice(ATTACHMENT_ROUTE.length)));
  return { name, ...rest };
}
