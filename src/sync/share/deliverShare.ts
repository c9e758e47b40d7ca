/**
 * Turns a share into one message to a persona. The draft keeps where it goes and how far it got, so that a send that
 * failed half-way goes on to the same conversation, with the same message id.
 */
import { withDeadline } from '@/net/abort';
import { openSharedFile } from '@/platform/sharedFiles';
import type { ComposerAttachment } from '../attachments/composerAttachments';
import { uploadAttachment } from '../files/uploadAttachment';
import { untilReached } from '../outbox/machineReach';
import { messageDispatch } from '../outbox/messageDispatch';
import { openWobba } from '../personas/wobbaRefresh';
import { MachineOfflineError } from '../socket/machineOffline';
import { storage } from '../store/storage';
import { composeOutboxMessage } from '../submissions/outboxMessage';
import { sync } from '../sync';
import { normalizeShareMime, shareFileKind } from './shareContent';
import { type ShareDraft, type ShareFile, type ShareTarget, validateShare } from './shareDraft';
import { shareMessage } from './shareMessage';

/** The outbox waits for a machine that is away as long as it takes, and the user can't leave the screen meanwhile. */
const AWAY_MAX_MS = 10_000;

export type DeliverShareRequest = {
  draft: ShareDraft;
  owner: string;
  /** The machine whose personas are shown; empty while none is known. */
  machineId: string;
  wobbaId: string;
  knownWobba: (id: string) => boolean;
  /** Throws once another account or server is in use. Called before and after whatever takes time. */
  checkOwner: () => void;
  persist: (draft: ShareDraft) => Promise<void>;
  remove: (id: string) => Promise<void>;
};

export type DeliveryServices = {
  openWobba: (machineId: string, wobbaId: string) => Promise<{ mainThreadId: string }>;
  openFile: typeof openSharedFile;
  upload: typeof uploadAttachment;
  untilReached: typeof untilReached;
  refreshSessions: () => Promise<unknown>;
  queue: typeof messageDispatch.queue;
};

/** Resolves with where the share went. Its failures are worded for the user. */
export async function deliverShare(
  { draft, owner, machineId, wobbaId, knownWobba, checkOwner, persist, remove }: DeliverShareRequest,
  services: DeliveryServices = SERVICES,
): Promise<ShareTarget | null> {
  /** Waits, and then makes sure that the account is still the same. */
  const checked = async <T>(wait: Promise<T>): Promise<T> => {
    const result = await wait;
    checkOwner();
    return result;
  };

  const findTarget = async (): Promise<ShareTarget> => {
    if (!machineId || !wobbaId || !knownWobba(wobbaId)) throw new Error('请选择 Wobba');
    checkOwner();
    const { mainThreadId: sessionId } = await checked(services.openWobba(machineId, wobbaId));
    if (!sessionId) throw new Error('Wobba 对话尚未准备好');
    return { machineId, wobbaId, sessionId };
  };

  const upload = async (file: ShareFile, id: string, to: ShareTarget): Promise<ComposerAttachment> => {
    checkOwner();
    const copy = await services.openFile(file.uri);
    if (copy?.size !== file.size) {
      throw new Error(`「${file.name}」的本地副本已丢失或改变，请取消并重新分享`);
    }
    const data = await checked(copy.base64());
    const { name, size } = file;
    const mime = normalizeShareMime(name, file.mime);
    const sent = { name, size, mime, data };
    const options = { sessionId: to.sessionId, beforeWrite: checkOwner };
    const { path: remotePath } = await checked(services.upload(to.machineId, sent, options));
    const kind = shareFileKind({ name, mime });
    return { id, name, size, mime, kind, transfer: { state: 'done', remotePath } };
  };

  validateShare(draft);
  // An earlier send ended just before the removal.
  if (draft.phase === 'sent') {
    await checked(remove(draft.id));
    return draft.target ?? null;
  }

  const target = draft.target ?? (await findTarget());
  const sending: ShareDraft = { ...draft, owner, target, phase: 'sending', lastError: undefined };
  await persist(sending);

  const attachments: ComposerAttachment[] = [];
  // One after another, so that the bytes of one file at most are in memory.
  for (const [index, file] of draft.files.entries()) {
    attachments.push(await upload(file, `${draft.id}-${index}`, target));
  }

  const isReached = services.untilReached(target.machineId);
  if (isReached) {
    await withDeadline(isReached, AWAY_MAX_MS).catch(() => {
      throw new MachineOfflineError(target.machineId, null);
    });
  }
  checkOwner();
  await checked(services.refreshSessions());
  const { sessionId } = target;
  if (storage.getState().sessions.get(sessionId)?.metadata?.machineId !== target.machineId) {
    throw new Error('目标对话未同步，请重试');
  }
  const plain = { images: [], skills: [], goalMode: false, goalBudget: null };
  const message = composeOutboxMessage({ id: draft.id, text: shareMessage(sending), attachments, ...plain });
  await checked(services.queue(sessionId, message, checkOwner));

  await persist({ ...sending, phase: 'sent' });
  await remove(draft.id);
  return target;
}

const SERVICES: DeliveryServices = {
  openWobba,
  openFile: openSharedFile,
  upload: uploadAttachment,
  untilReached,
  refreshSessions: () => sync.refreshSessions(),
  queue: messageDispatch.queue,
};
