/** The signed addresses of files that the server keeps. */
import { z } from 'zod';
import { authedFetch } from '@/sync/api/authedFetch';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { requireServerUrl } from '@/sync/server/serverConfig';

/** An address that runs out sooner is not handed out again. */
const RENEW_BEFORE_EXPIRY_MS = 600_000;

const SignedUrlSchema = z.object({ url: z.string().min(1), expiresAt: z.number().catch(0) });

let signed = new Map<string, z.infer<typeof SignedUrlSchema>>();

// An address opens its file to whoever has it: the next account must not find those of this one.
onFileCacheScopeInvalidation(() => {
  signed = new Map();
});

export async function getImageDownloadUrl(fileId: string, thumbnailPx?: number): Promise<string> {
  const path = `/v1/files/${encodeURIComponent(fileId)}/download${thumbnailPx ? `?thumbnail=${thumbnailPx}` : ''}`;
  const ofThisAccount = signed;
  const held = ofThisAccount.get(path);
  if (held && held.expiresAt - Date.now() > RENEW_BEFORE_EXPIRY_MS) return held.url;

  const response = await authedFetch(requireServerUrl() + path);
  if (!response.ok) throw new Error(`Failed to get download URL: ${response.status}`);
  const answer = SignedUrlSchema.parse(await response.json());
  ofThisAccount.set(path, answer);
  return answer.url;
}
