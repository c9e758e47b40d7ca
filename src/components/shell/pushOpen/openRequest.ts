/** Opens a request that waits for the user, as if its notification had been tapped. */
import { secretAttentionStore } from '@/attention/secretAttentionStore';

export type OpenRequest = {
  machineId: string | null;
  requestId: string | null;
  /** Of the secret prompt whose field is to take the focus. */
  promptId?: string;
  ownerSessionId?: string | null;
};

let handler: ((request: OpenRequest) => void) | null = null;
let pending: OpenRequest | null = null;

/** While nobody can open it, the latest one is kept. */
export function openRequest(request: OpenRequest): void {
  const { machineId, requestId, promptId } = request;
  if (promptId) secretAttentionStore.getState().requestFocus({ machineId, requestId, promptId });
  if (handler) handler(request);
  else pending = request;
}

/** Gives the function that takes the handler away. */
export function setOpenRequestHandler(open: (request: OpenRequest) => void): () => void {
  const kept = pending;
  handler = open;
  pending = null;
  if (kept) open(kept);
  return () => {
    if (handler === open) handler = null;
  };
}
