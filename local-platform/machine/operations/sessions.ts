/*
 * Creates, forks, lists, archives and deletes conversations and changes their settings. New ones
 * go through one helper that fills in the project's permission mode, and their folder is resolved
 * by the machine's folder part first. The sessions part holds the state, while turns does the work
 * on it, so the order between the two matters: a conversation's flag or goal is set before turns
 * is asked to go on, and its turn is ended before the conversation is removed.
 */
import { existsSync, mkdirSync } from 'node:fs';
import { z } from 'zod';
import { listWorktrees } from '../files/git';
import { PROJECT_FOLDER } from '../files/starterFiles';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';

const initialGoalSchema = z.object({ objective: z.string(), tokenBudget: z.number().nullish() });

/**
 * One entry per folder. It is exported so that other code can reach the mode under the same key
 * that create reads.
 */
export const projectModeKey = (workdir: string) => `machine/project-mode/${workdir}`;

export const sessionOperations = (parts: MachineParts): Operations => {
  const { sessions, turns, goals, folder, store } = parts;

  // permissionMode stands after the spread on purpose: an undefined one in the options would
  // otherwise win over the project's stored mode. If neither is set, it stays undefined.
  const create = (
    path: string,
    options: { modelId?: string; permissionMode?: string; runtimeEffort?: string },
  ) =>
    sessions.create({
      path,
      ...options,
      permissionMode: options.permissionMode ?? store.get<string>(projectModeKey(path)),
    });

  // Registered under two names below, so a change here affects both.
  const archive = sessionOperation(NO_PARAMS, async (sessionId) => {
    // An archived conversation starts no further work when its turn ends.
    sessions.archive(sessionId, true);
    await turns.stop(sessionId);
    return { success: true };
  });

  return {
    'list-sessions': operation(NO_PARAMS, () => ({
      success: true,
      sessions: sessions.views({ archived: false }),
    })),

    'list-archived-sessions': operation(NO_PARAMS, () => ({
      success: true,
      sessions: sessions.views({ archived: true }),
    })),

    'get-session': operation(z.object({ id: z.string() }), ({ id }) =>
      sessions.has(id)
        ? { success: true, session: sessions.view(id) }
        : { success: false, error: 'session not found' },
    ),

    'spawn-pellu-session': operation(
      z.object({
        directory: z.string(),
        approvedNewDirectoryCreation: z.boolean().default(false),
        modelId: z.string().optional(),
        reasoningEffort: z.string().optional(),
        permissionMode: z.string().optional(),
        initialGoal: initialGoalSchema.optional(),
      }),
      ({ directory, approvedNewDirectoryCreation, initialGoal, ...options }) => {
        const path = folder.resolve(directory);
        if (!existsSync(path)) {
          // Nothing has been created at this point. The reply repeats the folder as the client
          // wrote it, and the client has to call again with the approval set.
          if (!approvedNewDirectoryCreation) return { type: 'requestToApproveDirectoryCreation', directory };
          mkdirSync(path, { recursive: true });
        }
        // The request calls it reasoningEffort, but sessions.create takes it as runtimeEffort.
        const { id } = create(path, { ...options, runtimeEffort: options.reasoningEffort });
        if (initialGoal) {
          // The goal has to be in place before turns.next, or the turn would look for work before
          // there is any. Without a goal, the new conversation just waits for a message.
          goals.set(id, initialGoal.objective, initialGoal.tokenBudget ?? null);
          turns.next(id);
        }
        return { type: 'success', sessionId: id };
      },
    ),

    'create-thread': operation(
      z.object({ workdir: z.string().optional(), modelId: z.string().nullish() }),
      ({ workdir, modelId }) => {
        const path = folder.resolve(workdir ?? PROJECT_FOLDER);
        // With recursive set, this does nothing when the folder exists already. Unlike
        // spawn-pellu-session, this operation asks for no approval.
        mkdirSync(path, { recursive: true });
        return { success: true, thread: create(path, { modelId: modelId ?? undefined }) };
      },
    ),

    'create-fork-thread': operation(
      z.object({
        parentThreadId: z.string(),
        title: z.string().optional(),
        /** The last message that the fork copies. Without it, the fork gets them all. */
        messageId: z.string().optional(),
        workdir: z.string().optional(),
      }),
      ({ parentThreadId, title, messageId, workdir }) => {
        const { metadata, permissionMode, runtimeEffort } = sessions.view(parentThreadId);
        const history = sessions.transcript(parentThreadId);
        // The index of the last row to copy. In a history of five rows, no messageId gives 4 and
        // copies all; the id of the third row gives 2 and copies rows 0 to 2. An empty history
        // gives -1, so the loop below doesn't run.
        const last = messageId === undefined ? history.count - 1 : history.indexOf(messageId);
        const lastRow = history.at(last);
        // Checked before the new conversation is created, so an unknown message leaves no empty
        // fork behind.
        if (messageId !== undefined && !lastRow) return { success: false, error: 'message not found' };

        const path = workdir === undefined ? metadata.path : folder.resolve(workdir);
        // The parent's permission mode is passed along, so the mode stored for the folder applies
        // only when the parent has none.
        const { id } = create(path, { modelId: metadata.modelId, permissionMode, runtimeEffort });
        const transcript = sessions.transcript(id);
        for (let index = 0; index <= last; index += 1) {
          const row = history.at(index);
          // The copy keeps the time of the original row instead of the time of the fork.
          if (row) transcript.append(row, row.createdAt);
        }
        if (lastRow) sessions.set(id, { seq: 1 });
        // Spreading an undefined or empty value adds no fields. A fork without a title thus keeps
        // the name it was created with, and one without rows gets no contextSnapshot.
        sessions.changeMetadata(id, {
          wobbaId: metadata.wobbaId,
          ...(title && { name: title }),
          ...(lastRow && {
            contextSnapshot: {
              visibleHistoryMaterialized: true,
              inheritedVisibleLastMessageId: lastRow.id,
            },
          }),
        });
        return { success: true, thread: sessions.view(id) };
      },
    ),

    'list-workdir-worktrees': sessionOperation(NO_PARAMS, async (sessionId) => {
      const worktrees = await listWorktrees(sessions.view(sessionId).metadata.path, folder.root);
      // With a single working tree, there is nothing to choose.
      return { success: true, worktrees: worktrees.length > 1 ? worktrees : [] };
    }),

    'reconnect-session': sessionOperation(
      z.object({ modelId: z.string().optional() }),
      (sessionId, { modelId }) => {
        // Comes before the check for activity, so the model changes even when the conversation is
        // already connected.
        if (modelId) sessions.changeMetadata(sessionId, { modelId });
        if (sessions.view(sessionId).active) return { status: 'already_connected' };
        // An inactive conversation is reconnected by taking it out of the archive.
        sessions.archive(sessionId, false);
        return { status: 'reconnected' };
      },
    ),

    'set-session-name': sessionOperation(z.object({ name: z.string().min(1) }), (sessionId, { name }) => {
      sessions.changeMetadata(sessionId, { name });
      return { success: true };
    }),

    'set-session-pinned': sessionOperation(z.object({ pinned: z.boolean() }), (sessionId, { pinned }) => {
      sessions.changeMetadata(sessionId, { pinned });
      return { success: true };
    }),

    'set-session-sort-key': sessionOperation(
      z.object({ sortKey: z.number(), sortAt: z.number() }),
      (sessionId, { sortKey, sortAt }) => {
        sessions.changeMetadata(sessionId, { manualSortKey: sortKey, manualSortAt: sortAt });
        return { success: true };
      },
    ),

    'set-session-read': sessionOperation(
      z.object({ read: z.boolean(), seenTurnId: z.string().optional() }),
      (sessionId, { read, seenTurnId }) => {
        // Marking as unread applies regardless of seenTurnId. Marking as read without one is taken
        // at its word. With a seenTurnId of "a" and a last reply of "b", the conversation stays
        // unread.
        const { lastReplyTurnId } = sessions.view(sessionId);
        // The conversation stays unread when a newer reply came while the user read the one before.
        const unread = !read || (seenTurnId !== undefined && seenTurnId !== lastReplyTurnId);
        sessions.set(sessionId, { unread });
        // The event and the reply carry the computed value, which can differ from what the client
        // asked for.
        parts.events.unreadChanged(sessionId, unread, lastReplyTurnId);
        return { success: true, unread, lastReplyTurnId };
      },
    ),

    killSession: archive,
    'kill-session': archive,

    'unarchive-session': sessionOperation(NO_PARAMS, (sessionId) => {
      // The flag has to be cleared before turns.next, since an archived conversation starts no
      // further work.
      sessions.archive(sessionId, false);
      turns.next(sessionId);
      return { success: true };
    }),

    'delete-session': sessionOperation(NO_PARAMS, async (sessionId) => {
      // Awaited first, so that no running turn still writes to a conversation that is gone. The
      // browser's state for it is dropped next, while the conversation still exists.
      await turns.end(sessionId);
      parts.browser.forget(sessionId);
      sessions.remove(sessionId);
      return { success: true };
    }),
  };
};
