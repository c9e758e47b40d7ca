/** Opens a request that waits for the user, as if its notification had been tapped. */
import { secretAttentionStore } from '@/attention/secretAttentionStore';

export type OpenRequest = {
  machineId: string | null;
  requestId: string | null;
  /** The secret prompt whose input gets the focus. */
  promptId?: string;
  ownerSessionId?: string | null;
};

let handler: ((request: OpenRequest) => void) | null = null;
let pending: OpenRequest | null = null;

/** Until there is a handler, the latest request is stored. */
export function openRequest(request: OpenRequest): void {
  const { machineId, requestId, promptId } = request;
  if (promptId) secretAttentionStore.getState().requestFocus({ machineId, requestId, promptId });
  if (handler) handler(request);
  else pending = request;
}

/** Returns the function that removes the handler. */
export function setOpenRequestHandler(open: (request: OpenRequest) => void): () => void {
  const kept = pending;
  handler = open;
  pending = null;
  if (kept) open(kept);
  return () => {
    if (handler === open) handler = null;
  };
}
