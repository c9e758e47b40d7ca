/** Warns that a project's prompt file is too large for its agents to read in full, and offers to have it shortened. */
import { z } from 'zod';
import { addToDraft } from '@/components/drafts/promptDraft';
import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { showActionToast, showToast } from '@/components/ui/toast/toast';
import { ensureLocalMachineId } from '@/sync/localMachineId';
import { resolveTargetMachineId } from '@/sync/machines/machineSelection';
import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { findReusableEmptyThread } from '@/sync/session/reusableThread';
import { machinesInOrder } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { listOf } from '@/utils/lenient';

/**
 * Ten seconds, since the toast carries an offer that the user has to read before deciding.
 */
const NOTICE_MS = 10_000;
const LOCAL_MACHINE_WAIT_MS = 1_500;

const FileSchema = z.object({ name: z.string(), actualBytes: z.number(), limitBytes: z.number() });
const NoticeSchema = z.object({
  sessionId: z.string().min(1),
  workdir: z.string().min(1),
  files: listOf(FileSchema),
});

type TruncatedFile = z.infer<typeof FileSchema>;
type Notice = z.infer<typeof NoticeSchema>;

/**
 * Takes the payload as unknown and ends silently if it doesn't match the schema or lists no file.
 * However many files are too large, a single toast names the largest.
 */
export async function handleProjectPromptTruncated(payload: unknown): Promise<void> {
  // safeParse doesn't throw. On a mismatch data is undefined, which makes file undefined as well,
  // so the one check below covers both cases.
  const notice = NoticeSchema.safeParse(payload).data;
  const file = notice && largestTruncatedFile(notice.files);
  if (!file) return;
  showActionToast({
    icon: 'document-text-outline',
    title: t('i18nFinal.promptTruncated'),
    message: t('i18nFinal.truncatedHint', {
      name: file.name,
      actual: kilobytes(file.actualBytes),
      limit: kilobytes(file.limitBytes),
    }),
    actionLabel: t('i18nFinal.slimPrompt'),
    onAction: () => void askToShorten(file, notice),
    durationMs: NOTICE_MS,
    testID: 'project-prompt-truncated',
  });
}

/**
 * Compares the actual sizes, not how far each file exceeds its limit. With a tie the earlier file
 * stays: 40000, 52000 and 52000 bytes give the second file. An empty list gives null.
 */
export function largestTruncatedFile(files: readonly TruncatedFile[]): TruncatedFile | null {
  return files.reduce<TruncatedFile | null>(
    (largest, file) => (largest && largest.actualBytes >= file.actualBytes ? largest : file),
    null,
  );
}

/**
 * Finds the machine, then a thread on it, then fills that thread's draft. Nothing is sent: the
 * user still has to send the prompt. The caller drops the promise, so failures have to be reported
 * here as toasts.
 */
async function askToShorten(file: TruncatedFile, { sessionId, workdir }: Notice): Promise<void> {
  // Taken before the first await, so that isHere refers to the place where the user pressed the
  // button.
  const isHere = notePlace();
  try {
    const machineId = await machineOf(sessionId);
    if (!machineId) {
      showToast({ type: 'error', title: t('i18nFinal.promptMachineMissing') });
      return;
    }
    // An empty thread in the same folder is used first, so that repeated presses don't pile up new
    // ones.
    const thread = findReusableEmptyThread({ machineId, workdir }) ?? (await newThread(machineId, workdir));
    if (!thread) {
      showToast({ type: 'error', title: t('i18nFinal.createConversationFailed') });
      return;
    }
    // Filled before the conversation opens, and also if the user has gone elsewhere meanwhile.
    // Then the prompt waits in that thread's draft.
    addToDraft(thread.id, slimmingPrompt(file));
    if (isHere()) openConversation(thread.id, { machineId });
  } catch (error) {
    const message = failureText(error);
    showToast({ type: 'error', title: t('i18nFinal.createConversationFailed'), message });
  }
}

async function newThread(machineId: string, workdir: string): Promise<{ id: string } | null> {
  const thread = await machineCreateThread(machineId, { agent: 'norvo', workdir });
  // Has to happen before the caller uses the id, since addToDraft looks the session up in the
  // store.
  if (thread) storage.getState().applySessions([thread]);
  return thread;
}

async function machineOf(sessionId: string): Promise<string | undefined> {
  const { machines, sessions } = storage.getState();
  const own = sessions.get(sessionId)?.metadata?.machineId;
  // The session's own machine counts only while the store knows it. Otherwise the choice falls to
  // the resolver, which is told to prefer the local machine, and then to the local id itself.
  if (own && machines.has(own)) return own;
  const localMachineId = await ensureLocalMachineId({ waitMs: LOCAL_MACHINE_WAIT_MS });
  // Reads the state again, because the machines may have changed during the wait above.
  const known = machinesInOrder(storage.getState().machines);
  return (
    resolveTargetMachineId({ machines: known, localMachineId, preferLocalMachine: true }) ??
    localMachineId ??
    undefined
  );
}

/**
 * Divides by 1024 and keeps one decimal: 50000 bytes become "48.8 KB".
 */
const kilobytes = (bytes: number) => `${(bytes / 1024).toFixed(1)} KB`;

/** The prompt is in Chinese for every language, since it is meant for the agent. */
function slimmingPrompt({ name, actualBytes, limitBytes }: TruncatedFile): string {
  // Asks the agent to read the file and propose a plan first, and to edit nothing until the user
  // agrees.
  return [
    `我的项目提示词 \`${name}\` 目前约 ${kilobytes(actualBytes)}，`,
    `超过了注入系统提示词的 ${kilobytes(limitBytes)} 上限，`,
    '超出部分不会进入提示词、也就不会生效。',
    '',
    `请先只读取并分析 \`${name}\` 的内容，`,
    '找出可以精简、合并或迁移到 docs/ 的部分，',
    '给我一份精简方案（保留哪些核心架构/原则、删减或外链哪些细节，预计能压到多少 KB）。',
    '先不要直接修改文件，等我确认方案后再动手。',
  ].join('\n');
}
