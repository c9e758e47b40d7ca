/** Puts a cleaned-up wording in place of what was dictated, unless the draft was touched in the meantime. */
import { errorText } from '@/utils/errorText';

type DictationRewriteOutcome =
  | { kind: 'skipped'; reason: 'short' | 'error' | 'empty' | 'unchanged' | 'edited' }
  | { kind: 'replaced'; draft: string; originalDraft: string };

type RewriteRequest = {
  original: string;
  base: string;
  /** Returns the whole draft, with the text in place of the dictated one. */
  join: (base: string, text: string) => string;
};

type RewriteServices = {
  rewrite: (text: string) => Promise<{ text: string }>;
  getDraft: () => string;
  setDraft: (draft: string) => void;
  log?: (message: string, level: 'warn') => void;
};

/**
 * Counted after trimming: "hello" has 5 and is skipped, "hello you" has 9 and is sent.
 */
const REWRITE_MIN_CHARACTERS = 6;

/**
 * Lets a rewrite that differs only in blanks or line breaks count as unchanged.
 */
const withoutSpaces = (text: string) => text.replace(/\s/g, '');
const skipped = (reason: 'short' | 'error' | 'empty' | 'unchanged' | 'edited') =>
  ({ kind: 'skipped', reason }) as const;

/** Never rejects. */
export async function applyDictationRewrite(
  { original, base, join }: RewriteRequest,
  { rewrite, getDraft, setDraft, log }: RewriteServices,
): Promise<DictationRewriteOutcome> {
  const dictated = original.trim();
  if (dictated.length < REWRITE_MIN_CHARACTERS) return skipped('short');
  // Built before the wait, as the draft should read if nobody touches it. It must match the real
  // draft to the character, or the outcome is `edited`.
  const originalDraft = join(base, dictated);

  let rewritten: string;
  try {
    rewritten = (await rewrite(dictated)).text.trim();
  } catch (error) {
    log?.(`[voice-asr] rewrite failed, keeping original: ${errorText(error)}`, 'warn');
    return skipped('error');
  }
  if (!rewritten) return skipped('empty');
  if (withoutSpaces(rewritten) === withoutSpaces(dictated)) return skipped('unchanged');
  // Read only after the answer has come, since the author may type during the wait. Nothing is
  // awaited between this check and `setDraft`, so no edit can slip in between and be overwritten.
  if (getDraft() !== originalDraft) return skipped('edited');

  const draft = join(base, rewritten);
  setDraft(draft);
  return { kind: 'replaced', draft, originalDraft };
}
