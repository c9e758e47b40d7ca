/** A persona's conversation can be started afresh: it then goes on in a new segment that knows nothing of the old. */

/** The caption under an earlier segment, by how the conversation went on after it. */
export function continuationDividerKey(kind: 'fresh' | undefined) {
  return kind === 'fresh' ? 'thread.freshConversationDivider' : 'thread.continuationDivider';
}
