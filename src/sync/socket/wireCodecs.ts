/**
 * The forms in which the server may pack what it sends. The app offers no compression yet, so every server sends plain
 * records, which these functions return unchanged.
 */

export const RPC_COMPRESSIONS: readonly string[] = [];
export const PUSH_COMPRESSIONS: readonly string[] = [];

/**
 * Creates the decoder of one connection. It must see every pushed payload in order, also those that nobody handles, because
 * each may add to the dictionary that the next one needs; it fails when it is out of step.
 */
export function createPushDictionaryDecoder(): (payload: unknown) => unknown {
  return (payload) => payload;
}

/** Decodes a payload that has a handler; fails on an unreadable one. */
export function decodePushPayload(payload: unknown): unknown {
  return payload;
}

export function decodeRpcAcknowledgement(acknowledgement: unknown): unknown {
  return acknowledgement;
}
