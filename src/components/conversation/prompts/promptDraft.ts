/** Hands the user a prepared prompt: it stands in the composer of the right conversation, and the user sends it. */
import { openConversation } from '@/components/wobba/useOpenConversation';
import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { wobbaHomeModeFromState } from '@/sync/personas/homeMode';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { composerOf } from '../composer/composerStore';
import { preparedPromptIn, rememberPreparedPrompt, withoutPrompt } from './preparedPrompt';

export type PromptDraftRequest = {
  prompt: string;
  /** Stands above the composer, as "Connect: Email" does. Without it the prompt counts as the user's own words, and stays. */
  purpose?: string;
  /** What the prompt is about stands there, and a new thread begins there. */
  machineId?: string;
  /** The persona that must get the prompt. Null stands for one that is not known, and fails. */
  wobba?: Pick<WobbaRecord, 'id' | 'mainThreadId'> | null;
  /** The prompt is for a new thread in this folder. */
  workdir?: string;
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

/** Only a default model that the machine can't use rejects: the user can do something about it. */
export async function openPromptDraft(
  request: PromptDraftRequest,
  overrides: Partial<PromptDraftDeps> = {},
): Promise<PromptDraftResult> {
  const { createThread, open } = { ...DEPS, ...overrides };
  const { prompt, purpose, machineId, workdir } = request;
  const isForPersona = request.wobba !== undefined;
  const mainThreadId = workdir ? undefined : targetWobba(request)?.mainThreadId;
  if (mainThreadId) {
    addToDraft(mainThreadId, prompt, purpose);
    open(mainThreadId, undefined);
    return { kind: 'wobba', sessionId: mainThreadId };
  }
  if (isForPersona) return { kind: 'failed', reason: 'no-main-thread' };
  if (!machineId) return { kind: 'failed', reason: 'no-machine' };

  const thread = await createThread(machineId, { agent: 'norvo', workdir });
  if (!thread?.id) return { kind: 'failed', reason: 'create-failed' };
  storage.getState().applySessions([thread]);
  addToDraft(thread.id, prompt, purpose);
  open(thread.id, machineId);
  return { kind: 'thread', sessionId: thread.id };
}

function targetWobba({ wobba, machineId }: PromptDraftRequest): PromptDraftRequest['wobba'] {
  if (wobba !== undefined) return wobba;
  const personas = useWobbaStore.getState();
  // A persona of another machine would look for plugins and connectors in vain.
  if (machineId && machineId !== personas.machineId) return null;
  // Where the home shows no personas, their conversations can't be opened.
  return wobbaHomeModeFromState(storage.getState()) === 'wobba' ? draftTargetWobba(personas) : null;
}

/** The persona that the user had open last. */
export function draftTargetWobba({ wobbas, currentWobbaId }: WobbaStoreState): WobbaRecord | null {
  return wobbas.find(({ id }) => id === currentWobbaId) ?? wobbas.find(({ isDefault }) => isDefault) ?? null;
}

/**
 * What the user has typed there stays above it. An earlier prompt that nobody edited gives way: whoever only looked at it
 * would otherwise send it along with this one.
 */
export function addToDraft(sessionId: string, prompt: string, purpose?: string): void {
  const composer = composerOf(sessionId);
  // It may have been written while no page showed the conversation.
  composer.adoptDraft(storage.getState().sessions.get(sessionId)?.draft ?? '');
  const draft = composer.content().text;
  const earlier = preparedPromptIn(sessionId, draft);
  const kept = earlier ? withoutPrompt(draft, earlier.text) : draft;
  // First, since the composer looks for it as soon as its text changes.
  if (purpose !== undefined) rememberPreparedPrompt(sessionId, { text: prompt.trim(), purpose });
  const text = appendDraftText(kept, prompt) ?? kept;
  if (text !== draft) composer.write(text);
}

/** Null when the draft ends with the prompt already. */
export function appendDraftText(draft: string, prompt: string): string | null {
  const typed = draft.trim();
  if (typed.endsWith(prompt)) return null;
  return typed ? `${typed}\n\n${prompt}` : prompt;
}
