/** Determines which of a session's files belong to a reply, and which text remains beside them. */
import { basename } from '@/sync/attachments/fileNames';
import { wobbaFileRefs, wobbaReplyMarkdown } from '@/sync/personas/texts/replyText';
import type { SessionArtifact } from '@/sync/store/types';
import type { ArtifactCalls } from '@/sync/transcript/records/recordReaders';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';

/** A file that can be opened, with the ids of the replies that followed the tool calls which wrote it. */
export type OutputFileOwners = { artifact: SessionArtifact; name: string; replyIds: readonly string[] };

/** The result is the same for every reply of a session, so compute it once. */
export function outputFileOwners(
  artifacts: readonly SessionArtifact[],
  messages: readonly DisplayMessage[] = [],
  artifactCalls?: ArtifactCalls,
  turnStarts: readonly number[] = [],
): OutputFileOwners[] {
  const replyOfCall = attributeCalls(messages, turnStarts);
  return artifacts
    .filter(({ kind, status }) => kind === 'file' && status === 'available')
    .map((artifact) => {
      const callIds = [...(artifactCalls?.get(artifact.id) ?? []), artifact.toolCallId ?? ''];
      return {
        artifact,
        name: basename(artifact.canonicalPath),
        replyIds: callIds.flatMap((callId) => replyOfCall.get(callId) ?? []),
      };
    });
}

/**
 * Returns the files of a reply. A file that can be traced to certain replies belongs to those, and any other
 * file to each text that names it.
 */
export function wobbaMessageFiles(
  recordId: string | null,
  text: string,
  owners: readonly OutputFileOwners[],
): string[] {
  let references: readonly string[] | undefined;
  const isNamed = ({ artifact: { displayPath }, name }: OutputFileOwners) => {
    if (name && text.includes(name)) return true;
    if (!displayPath || !text.includes(basename(displayPath))) return false;
    references ??= wobbaFileRefs(
      text,
      owners.map(({ artifact }) => artifact.canonicalPath),
    );
    return references.includes(displayPath);
  };
  const own = owners.filter((owner) =>
    recordId && owner.replyIds.length > 0 ? owner.replyIds.includes(recordId) : isNamed(owner),
  );
  return [...new Set(own.map(({ artifact }) => artifact.canonicalPath))];
}

/** Returns an empty text if the reply only names one of its files, since the file's card already shows that. */
export function wobbaArtifactText(text: string, files: readonly string[]): string {
  const said = text.trim().replace(/^`|`$/g, '');
  return files.some((path) => said === path || said === basename(path)) ? '' : wobbaReplyMarkdown(text);
}

/**
 * A tool call belongs to the first finished reply after it in the same turn. If no turns are known, each
 * message of the user begins one.
 */
function attributeCalls(
  messages: readonly DisplayMessage[],
  turnStarts: readonly number[],
): Map<string, string> {
  const replyOfCall = new Map<string, string>();
  const starts = [...turnStarts].sort((a, b) => a - b);
  let pending: string[] = [];
  let turn = 0;
  for (const message of messages) {
    if (message.kind === 'user-text' && turnStarts.length === 0) pending = [];
    if (message.kind !== 'tool-call' && message.kind !== 'agent-text') continue;
    const ownTurn = turnAt(message.createdAt, starts);
    if (ownTurn !== turn) pending = [];
    turn = ownTurn;
    if (message.kind === 'tool-call') {
      if (message.tool.callId) pending.push(message.tool.callId);
    } else if (!message.isThinking && !message.isInterim) {
      for (const callId of pending) replyOfCall.set(callId, message.realID ?? message.id);
      pending = [];
    }
  }
  return replyOfCall;
}

/** Returns how many turns had begun by this time. */
function turnAt(time: number, sortedStarts: readonly number[]): number {
  let low = 0;
  let high = sortedStarts.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((sortedStarts[middle] ?? 0) <= time) low = middle + 1;
    else high = middle;
  }
  return low;
}
