/** Writes a prepared prompt into the composer of the right conversation, where the user sends it. */
import { focusComposer } from '@/components/decisions/inlineChoiceComposerStore';
import { type IsStillHere, notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { wobbaHomeModeFromState } from '@/sync/personas/homeMode';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { composerOf } from './composerStore';

export type PromptDraftRequest = {
  prompt: string;
  /** The machine that the prompt refers to, on which a new thread starts. */
  machineId?: string;
  /** The persona that must get the prompt. Null means that it is unknown, and fails. */
  wobba?: Pick<WobbaRecord, 'id' | 'mainThreadId'> | null;
  /** Starts a new thread in this folder for the prompt. */
  workdir?: string;
  /** From before a wait of the caller's. */
  isHere?: IsStillHere;
};

export type PromptDraftResult =
  | { kind: 'wobba' | 'thread'; sessionId: string }
  | { kind: 'failed'; reason: 'no-main-thread' | 'no-machine' | 'create-failed' };

export type PromptDraftDeps = {
  createThread: typeof machineCreateThread;
  open: (sessionId: string, machineId: string | undefined) => void;
};

const DEPS: PromptDraftDeps = {
  createThread: machineCreateThread,
  open: (sessionId, machineId) => openConversation(sessionId, { machineId }),
};

/**
 * Rejects only where `createThread` does. If the user has gone on to something else, the prompt waits in the composer of
 * its conversation.
 */
export async function openPromptDraft(
  request: PromptDraftRequest,
  overrides: Partial<PromptDraftDeps> = {},
): Promise<PromptDraftResult> {
  const { createThread, open } = { ...DEPS, ...overrides };
  const { prompt, machineId, workdir, isHere = notePlace() } = request;
  const show: typeof open = (sessionId, sessionMachineId) => {
    if (!isHere()) return;
    open(sessionId, sessionMachineId);
    focusComposer(sessionId);
  };
  const isForPersona = request.wobba !== undefined;
  const mainThreadId = workdir ? undefined : targetWobba(request)?.mainThreadId;
  if (mainThreadId) {
    addToDraft(mainThreadId, prompt);
    show(mainThreadId, undefined);
    return { kind: 'wobba', sessionId: mainThreadId };
  }
  if (isForPersona) return { kind: 'failed', reason: 'no-main-thread' };
  if (!machineId) return { kind: 'failed', reason: 'no-machine' };

  const thread = await createThread(machineId, { agent: 'norvo', workdir });
  if (!thread?.id) return { kind: 'failed', reason: 'create-failed' };
  storage.getState().applySessions([thread]);
  addToDraft(thread.id, prompt);
  show(thread.id, machineId);
  return { kind: 'thread', sessionId: thread.id };
}

function targetWobba({ wobba, machineId }: PromptDraftRequest): PromptDraftRequest['wobba'] {
  if (wobba !== undefined) return wobba;
  const personas = useWobbaStore.getState();
  // A persona on another machine doesn't have the plugins and connectors of this one.
  if (machineId && machineId !== personas.machineId) return null;
  // If the home doesn't show personas, their conversations can't be opened.
  return wobbaHomeModeFromState(storage.getState()) === 'wobba' ? draftTargetWobba(personas) : null;
}

/** The persona that the user opened last. */
export function draftTargetWobba({ wobbas, currentWobbaId }: WobbaStoreState): WobbaRecord | null {
  return wobbas.find(({ id }) => id === currentWobbaId) ?? wobbas.find(({ isDefault }) => isDefault) ?? null;
}

/** Adds the prompt below what is in the composer. */
export function addToDraft(sessionId: string, prompt: string): void {
  const composer = composerOf(sessionId);
  // The draft may have changed while no page showed the conversation.
  composer.adoptDraft(storage.getState().sessions.get(sessionId)?.draft ?? '');
  const text = appendDraftText(composer.content().text, prompt);
  if (text !== null) composer.write(text);
}

/** Returns null if the draft already ends with the prompt. */
export function appendDraftText(draft: string, prompt: string): string | null {
  const typed = draft.trim();
  if (typed.endsWith(prompt)) return null;
  return typed ? `${typed}\n\n${prompt}` : prompt;
}
