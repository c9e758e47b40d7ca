/**
 * The forms in which the server may pack what it sends. The app offers it no compression, so every server sends
 * plain records, and these take them as they come; one that is offered here one day is undone here.
 */

export const RPC_COMPRESSIONS: readonly string[] = [];
export const PUSH_COMPRESSIONS: readonly string[] = [];

/**
 * For one connection. It must see every pushed payload in order, also those that nobody handles, because each may
 * add to the dictionary that the next one needs; it fails when it is out of step.
 */
export function createPushDictionaryDecoder(): (payload: unknown) => unknown {
  return (payload) => payload;
}

/** For payloads that somebody handles; fails on one that can't be read. */
export function decodePushPayload(payload: unknown): unknown {
  return payload;
}

export function decodeRpcAcknowledgement(acknowledgement: unknown): unknown {
  return acknowledgement;
}
