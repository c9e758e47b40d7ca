/** The signed addresses of files that the server keeps. */
import { z } from 'zod';
import { accountBackoff } from '@/sync/api/accountBackoff';
import { authedFetch } from '@/sync/api/authedFetch';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { requireServerUrl } from '@/sync/server/serverConfig';

/** An address that runs out sooner is not handed out again. */
const RENEW_BEFORE_EXPIRY_MS = 600_000;

const SignedUrlSchema = z.looseObject({ url: z.string().min(1), expiresAt: z.number().catch(0) });

export type FileDownload = z.infer<typeof SignedUrlSchema>;

class FileNotFoundError extends Error {}

let signed = new Map<string, FileDownload>();

// An address opens its file to whoever has it: the next account must not find those of this one.
onFileCacheScopeInvalidation(() => {
  signed = new Map();
});

/** `thumbnailPx` asks for a small rendition of an image, of this width. */
export async function getImageDownloadUrl(fileId: string, thumbnailPx?: number): Promise<string> {
  const path = downloadPath(fileId) + (thumbnailPx ? `?thumbnail=${thumbnailPx}` : '');
  const ofThisAccount = signed;
  const held = ofThisAccount.get(path);
  if (held && held.expiresAt - Date.now() > RENEW_BEFORE_EXPIRY_MS) return held.url;

  const answer = await askForDownload(path);
  ofThisAccount.set(path, answer);
  return answer.url;
}

/** Always asks the server, and keeps trying while it can't be reached. */
export async function getFileDownloadUrl(fileId: string): Promise<FileDownload> {
  const path = downloadPath(fileId);
  // Without a server there is nothing to wait for.
  requireServerUrl();
  return accountBackoff(
    () => askForDownload(path),
    (error) => error instanceof FileNotFoundError,
  );
}

async function askForDownload(path: string): Promise<FileDownload> {
  const response = await authedFetch(requireServerUrl() + path);
  if (response.status === 404) throw new FileNotFoundError('File not found');
  if (!response.ok) throw new Error(`Failed to get download URL: ${response.status}`);
  return SignedUrlSchema.parse(await response.json());
}

/** Ids come out of messages: none may lead the user's token to another address. */
function downloadPath(fileId: string): string {
  // Encoding leaves these two as they are, and an address takes them for folders.
  if (fileId === '.' || fileId === '..') throw new Error('File not found');
  return `/v1/files/${encodeURIComponent(fileId)}/download`;
}
