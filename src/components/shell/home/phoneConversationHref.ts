/** On phones the home screen shows every conversation, which its `session` parameter selects. */

export type PhoneHomeLink = { pathname: '/'; params: Record<string, string> };

/** Finds the main thread of a persona. */
type FindMainThread = (wobbaId: string) => string | null | undefined;

/** Turns a conversation's own address into that of the phone's home; null for an address that shows none. */
export function phoneConversationHref(href: string, findMainThread?: FindMainThread): PhoneHomeLink | null {
  const [path = '', query = ''] = href.split('?');
  const session = sessionOfPath(path, findMainThread);
  if (session === null) return null;
  const params = [...new URLSearchParams(query)].filter(([name]) => name !== 'wobba');
  return { pathname: '/', params: { ...Object.fromEntries(params), session } };
}

/** Earlier versions chose a persona by the home's `wobba` parameter. Null when there is nothing to convert, or not yet. */
export function legacyPhoneSelection(
  { wobba, session }: Readonly<Record<string, unknown>>,
  findMainThread: FindMainThread,
): { session: string } | null {
  if (wobba === undefined) return null;
  if (session && typeof session === 'string') return { session };
  if (!wobba || typeof wobba !== 'string') return { session: '' };
  const mainThreadId = findMainThread(wobba);
  return mainThreadId ? { session: mainThreadId } : null;
}

function sessionOfPath(path: string, findMainThread: FindMainThread = () => null): string | null {
  if (path === '/') return '';
  const threadId = /^\/(?:session|wobba\/[^/]+\/thread)\/([^/]+)$/.exec(path)?.[1];
  if (threadId !== undefined) return decoded(threadId);
  const wobbaId = decoded(/^\/wobba\/([^/]+)$/.exec(path)?.[1]);
  return wobbaId === null ? null : (findMainThread(wobbaId) ?? '');
}

/** Links come from anywhere, and one with a stray percent sign can't be decoded. */
function decoded(part: string | undefined): string | null {
  try {
    return part === undefined ? null : decodeURIComponent(part);
  } catch {
    return null;
  }
}
