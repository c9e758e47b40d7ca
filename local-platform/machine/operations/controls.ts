/*
 * Lets a client steer a running session: stop it, change its model, modes and goal, or compact its
 * context. Several requests exist under two names that share one operation, so a change to stop,
 * compact or changeModel affects both. Most handlers pass the change to the part that owns the
 * state, while model settings and token counts are written to the session itself.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { eventRecord } from '../transcript/rows';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';
import { projectModeKey } from './sessions';

/**
 * Each action accepts only its own fields. An objective must not be empty, and a budget must be
 * positive but may also be null or left out.
 */
const goalChangeSchema = z.union([
  z.object({ action: z.literal('clear') }),
  z.object({ action: z.enum(['pause', 'resume']) }),
  z.object({ action: z.literal('edit_objective'), objective: z.string().min(1) }),
  z.object({ action: z.literal('set_budget'), tokenBudget: z.number().positive().nullish() }),
]);

/**
 * A missing effort becomes 'default' and is stored as such, while a missing fastMode stays
 * undefined and isn't written.
 */
const modelChangeSchema = z.object({
  modelId: z.string(),
  reasoningEffort: z.string().default('default'),
  fastMode: z.boolean().optional(),
});

/** The share of a conversation's context that is left after it was compacted. */
const COMPACTED_SHARE = 0.2;
/**
 * Below this many tokens a conversation isn't compacted, and the refusal carries no reason.
 */
const COMPACTABLE_TOKENS = 1000;
const COMPACTING_MS = 1500;

export const controlOperations = (parts: MachineParts): Operations => {
  const { sessions, setup, turns, goals, permissions, folder, store, clock } = parts;

  const stop = sessionOperation(NO_PARAMS, async (sessionId) => {
    sessions.view(sessionId);
    await turns.stop(sessionId);
    return { success: true };
  });

  const changeModel = sessionOperation(
    modelChangeSchema,
    (sessionId, { modelId, reasoningEffort, fastMode }) => {
      // An unknown session is reported in the answer here, before the setup or the session is
      // touched.
      if (!sessions.has(sessionId)) return { success: false, error: 'session not found' };
      const outcome = setup.changeModel(sessionId, modelId);
      // An unsupported change still answers with success, and the client learns of it from
      // outcome. The effort and the fast mode are then left as they were.
      if (outcome !== 'unsupported') {
        sessions.set(sessionId, {
          runtimeEffort: reasoningEffort,
          ...(fastMode === undefined ? {} : { fastMode }),
        });
      }
      return { success: true, outcome, reason: null };
    },
  );

  // Refuses while the agent works or when there is little to compact. Otherwise it waits, lowers
  // the token count and adds an event to the transcript. The transcript's earlier rows aren't
  // touched here.
  const compact = sessionOperation(NO_PARAMS, async (sessionId) => {
    const before = sessions.view(sessionId).contextTokens;
    // A refusal reports the same count twice, so 900 tokens give before 900, after 900 and a null
    // reason.
    const refused = (reason: string | null) => ({ compacted: false, before, after: before, reason });
    if (turns.isBusy(sessionId)) return refused('The agent is working');
    if (before < COMPACTABLE_TOKENS) return refused(null);
    await clock.sleep(COMPACTING_MS);
    // With the share of 0.2, 50,000 tokens become 10,000. Rounding keeps the count whole.
    const after = Math.round(before * COMPACTED_SHARE);
    sessions.set(sessionId, { contextTokens: after });
    // The row and the event record inside it carry the same id.
    const id = randomUUID();
    sessions.append(sessionId, { id, role: 'assistant', text: eventRecord(id, 'Compaction completed') });
    return { compacted: true, before, after, reason: null };
  });

  return {
    abort: stop,
    'close-session': stop,
    compact,
    'compact-session': compact,
    'set-model': changeModel,
    'switch-session-model': changeModel,

    'set-permission-mode': sessionOperation(z.object({ mode: z.string() }), (sessionId, { mode }) => {
      permissions.setMode(sessionId, mode);
      return { success: true };
    }),

    'set-project-permission-mode': operation(
      z.object({ workdir: z.string(), mode: z.string() }),
      ({ workdir, mode }) => {
        // The folder is resolved before the key is made, so the mode is stored under the resolved
        // path and not under the client's spelling. The key comes from the sessions' own helper,
        // which keeps both sides in agreement.
        store.set(projectModeKey(folder.resolve(workdir)), mode);
        return { success: true };
      },
    ),

    /** Switches between the app and a terminal. No session here has a terminal. */
    switch: sessionOperation(z.object({ to: z.string() }), (_sessionId, { to }) =>
      to === 'remote' ? { success: true } : { success: false, error: 'the session has no terminal' },
    ),

    'set-sandbox-policy': sessionOperation(z.object({ policy: z.string() }), (sessionId, { policy }) => {
      sessions.change(sessionId, { sandboxPolicy: policy });
      return { success: true };
    }),

    'get-goal': sessionOperation(NO_PARAMS, (sessionId) => goals.get(sessionId)),

    'set-goal': sessionOperation(goalChangeSchema, (sessionId, change) => {
      // The goal changes first, so that the turn logic called next already sees the new state.
      // That call follows every action, including pause and clear.
      goals.change(sessionId, change);
      turns.next(sessionId);
      return { success: true };
    }),

    /**
     * The machine can't distinguish its clients. The server knows which sessions each client watches, and filters the
     * events.
     */
    'set-session-live-subscriptions': operation(z.object({ sessionIds: z.array(z.string()) }), () => ({
      success: true,
    })),
  };
};
