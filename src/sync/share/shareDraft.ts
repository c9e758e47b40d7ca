/** What another app shared, or a quick ask, until it is sent: its record, whose it is, and what may be sent. */
import { z } from 'zod';
import { lenient, optionalText, readRows } from '@/utils/lenient';
import { MAX_ATTACHMENT_BYTES } from '../attachments/composerAttachments';

export const MAX_SHARE_FILES = 10;
export const MAX_SHARE_TEXT = 100_000;
export const MAX_SHARE_TOTAL_BYTES = 50 * 1024 * 1024;

/** What can't be read becomes a value that `validateShare` refuses: a share must not go out without one of its files. */
const ShareFileSchema = z.object({
  name: z.string().catch(''),
  size: z.number().catch(-1),
  /** The address of the app's own copy. */
  uri: z.string().catch(''),
  /** As the source app gave it. */
  mime: z.string().catch(''),
});

const ShareTargetSchema = z.object({ machineId: z.string(), wobbaId: z.string(), sessionId: z.string() });

/** Further fields are the share extension's own, and are saved with the rest. */
const ShareDraftSchema = z.looseObject({
  /** Also the id of the message that carries the share. */
  id: z.string().min(1),
  text: z.string().catch(''),
  subject: optionalText,
  files: z.array(ShareFileSchema).catch([]),
  /** "ask" goes to the default persona at once; "quick" is a quick ask. */
  origin: optionalText,
  /** The user's own words. */
  prompt: optionalText,
  /** The app that shared, by its display name. */
  sourceApp: optionalText,
  owner: optionalText,
  /** The persona that was picked, not yet used. */
  selection: lenient(z.object({ machineId: z.string(), wobbaId: z.string() })),
  /** Where it goes, from the first attempt on. */
  target: lenient(ShareTargetSchema),
  phase: lenient(z.enum(['sending', 'sent'])),
  lastError: optionalText,
});

export type ShareFile = z.infer<typeof ShareFileSchema>;
export type ShareTarget = z.infer<typeof ShareTargetSchema>;
export type ShareDraft = z.infer<typeof ShareDraftSchema>;

/** The drafts of a container's list that this owner may see, whatever the container lists. Throws when it is no JSON. */
export function readShareDrafts(json: string, owner: string | null): ShareDraft[] {
  return readRows(JSON.parse(json), ShareDraftSchema).filter(
    (draft) => !draft.owner || canAccessShare(draft, owner),
  );
}

/** The persona that was picked, if it is one of this machine: another machine may have a persona of the same id. */
export function personaOn(
  machineId: string,
  picked: Pick<ShareTarget, 'machineId' | 'wobbaId'> | null | undefined,
): string | null {
  return picked?.machineId === machineId ? picked.wobbaId : null;
}

/** Binds a share to one account on one server. */
export function shareOwner(serverUrl: string, accountId: string | null | undefined): string | null {
  return accountId ? JSON.stringify([serverUrl.replace(/\/$/, ''), accountId]) : null;
}

export function canAccessShare(share: Pick<ShareDraft, 'owner'>, owner: string | null): boolean {
  return owner !== null && (!share.owner || share.owner === owner);
}

export function shareTotalBytes({ files }: Pick<ShareDraft, 'files'>): number {
  return files.reduce((sum, { size }) => sum + (Number.isSafeInteger(size) ? size : 0), 0);
}

const DRAFT_ID = /^[\da-f-]{36}$/i;
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
const CONTROL_CHARACTER = /[\u0000-\u001f]/;

/** Throws what keeps the share from being sent, in the words that the user reads. */
export function validateShare({ id, text, files, origin, prompt }: ShareDraft): void {
  if (!DRAFT_ID.test(id)) throw new Error('无效分享标识');
  if (text.length > MAX_SHARE_TEXT) throw new Error('分享文字过长');
  if (files.length > MAX_SHARE_FILES) throw new Error(`一次最多分享 ${MAX_SHARE_FILES} 个文件`);
  const isQuickQuestion = origin === 'quick' && !!prompt?.trim();
  if (!text.trim() && files.length === 0 && !isQuickQuestion) throw new Error('分享内容为空');
  for (const file of files) validateFile(file);
  if (shareTotalBytes({ files }) > MAX_SHARE_TOTAL_BYTES) {
    throw new Error('分享的文件合计超过 50 MiB，请分批分享');
  }
}

function validateFile({ name, size, uri, mime }: ShareFile): void {
  if (!Number.isSafeInteger(size) || size < 0 || size > MAX_ATTACHMENT_BYTES) {
    throw new Error(`「${name}」超过 10 MiB，无法发送`);
  }
  if (!name || /[\\/]/.test(name) || CONTROL_CHARACTER.test(name)) throw new Error('无效文件名');
  if (!uri.startsWith('file://')) throw new Error('附件必须是应用保存的本地副本');
  if (CONTROL_CHARACTER.test(mime)) throw new Error('无效 MIME 类型');
}
