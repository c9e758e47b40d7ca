/**
 * Works out which requests of agents are open, though events and lists arrive in any order. A request whose end arrives
 * before its "created" would otherwise stay on screen, where nobody can answer it any more.
 */

type WaitingRequests<Request> = {
  open: readonly Request[];
  /** The ids of those that ended lately. */
  ended: readonly string[];
};

const MAX_REMEMBERED = 200;

export function withEnded(ended: readonly string[], requestId: string): readonly string[] {
  return ended.includes(requestId) ? ended : [...ended, requestId].slice(-MAX_REMEMBERED);
}

/** Returns the same list if it doesn't contain the request. */
export function withoutRequest<Request extends { id: string }>(
  requests: readonly Request[],
  requestId: string,
): readonly Request[] {
  return requests.some(({ id }) => id === requestId)
    ? requests.filter(({ id }) => id !== requestId)
    : requests;
}

/**
 * The open requests of a machine that has listed them.
 * @param before the state when the list was requested: whatever has changed since is newer than the list
 */
export function mergeListedRequests<Request extends { id: string }>(
  listed: readonly Request[],
  current: WaitingRequests<Request>,
  before: WaitingRequests<Request>,
): Request[] {
  const open = listed.filter(({ id }) => !current.ended.includes(id) || before.ended.includes(id));
  const known = new Set([...before.open, ...open].map(({ id }) => id));
  return [...open, ...current.open.filter(({ id }) => !known.has(id))];
}
