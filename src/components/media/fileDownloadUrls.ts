/** The signed addresses of files on the server. */
import { z } from 'zod';
import { accountBackoff } from '@/sync/api/accountBackoff';
import { authedFetch } from '@/sync/api/authedFetch';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { nowOf } from '@/utils/otherClocks';

/** An address that expires sooner is requested again. */
const RENEW_BEFORE_EXPIRY_MS = 600_000;

const SignedUrlSchema = z.looseObject({ url: z.string().min(1), expiresAt: z.number().catch(0) });

export type FileDownload = z.infer<typeof SignedUrlSchema>;

class FileNotFoundError extends Error {}

let signed = new Map<string, FileDownload>();

// Anybody with such an address can open the file, so the next account must not find those of this one.
onFileCacheScopeInvalidation(() => {
  signed = new Map();
});

/** With `thumbnailPx`, the address leads to a small version of an image, with this width. */
export async function getImageDownloadUrl(fileId: string, thumbnailPx?: number): Promise<string> {
  const path = downloadPath(fileId) + (thumbnailPx ? `?thumbnail=${thumbnailPx}` : '');
  const ofThisAccount = signed;
  const cached = ofThisAccount.get(path);
  if (cached && cached.expiresAt - nowOf('server') > RENEW_BEFORE_EXPIRY_MS) return cached.url;

  const answer = await askForDownload(path);
  ofThisAccount.set(path, answer);
  return answer.url;
}

/** Always requests a new address, and retries while the server can't be reached. */
export async function getFileDownloadUrl(fileId: string): Promise<FileDownload> {
  const path = downloadPath(fileId);
  // Throws when there is no server, since retrying would be pointless.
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

/** Ids come from messages, and must not send the user's token to another address. */
function downloadPath(fileId: string): string {
  // Encoding doesn't change these two, which an address treats as folders.
  if (fileId === '.' || fileId === '..') throw new Error('File not found');
  return `/v1/files/${encodeURIComponent(fileId)}/download`;
}
