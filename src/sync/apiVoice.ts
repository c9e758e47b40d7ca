/** What the server does for dictation. */
import { z } from 'zod';
import { authedFetch } from './api/authedFetch';
import { requireServerUrl } from './server/serverConfig';

const RewriteSchema = z.object({ text: z.string() });
const RefusalSchema = z.object({ error: z.string().min(1) });

/** Cleans up dictated text: filler words, punctuation. */
export async function rewriteDictation(text: string): Promise<{ text: string }> {
  const response = await authedFetch(`${requireServerUrl()}/v1/voice/rewrite`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ text }),
  });
  // A body that isn't JSON becomes null, so a failed response still gets as far as the status
  // check.
  const answer: unknown = await response.json().catch(() => null);
  if (!response.ok) {
    // Without a non-empty `error` text, the message falls back to the status.
    const reason = RefusalSchema.safeParse(answer).data?.error;
    throw new Error(reason ?? `Dictation rewrite failed: ${response.status}`);
  }
  // A successful answer of another shape gives an empty text instead of an error.
  return { text: RewriteSchema.safeParse(answer).data?.text.trim() ?? '' };
}
