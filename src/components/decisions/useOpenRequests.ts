/** What waits for the user without a decision card, from the store of all open requests. */
import { useShallow } from 'zustand/react/shallow';
import { type OpenRequest, useOpenRequestStore } from '@/attention/openRequests';

/** The first one of each kind. */
export type OpenRequests = {
  permission: Extract<OpenRequest, { kind: 'permission' }>['request'] | null;
  secret: Extract<OpenRequest, { kind: 'secret' }>['request'] | null;
  question: Extract<OpenRequest, { kind: 'question' }>['request'] | null;
  count: number;
};

/** What the agent of a conversation asks there. */
export function useOpenRequests(sessionId: string): OpenRequests {
  const requests = useRequestsIn([sessionId]);
  return {
    permission: requests.find((request) => request.kind === 'permission')?.request ?? null,
    secret: requests.find((request) => request.kind === 'secret')?.request ?? null,
    question: requests.find((request) => request.kind === 'question')?.request ?? null,
    count: requests.length,
  };
}

export function useRequestsIn(sessionIds: readonly string[]): readonly OpenRequest[] {
  return useOpenRequestStore(
    useShallow(({ requests }) => requests.filter(({ sessionId }) => sessionIds.includes(sessionId))),
  );
}
