/** The connections of each account: other ways to sign in, and vendors of AI models. */
import type { RecordStore } from '../contract';
import { type Accounts, accountData } from './accounts';

type GitHubAccount = {
  id: number;
  login: string;
  name: string;
  avatar_url: string;
  bio: string | null;
};

type ConnectedAccounts = {
  github: GitHubAccount | null;
  wechat: { openid: string; nickname: string; headimgurl: string } | null;
  apple: { id: string; email: string | null } | null;
  connectedServices: string[];
};

export type Connections = ReturnType<typeof openConnections>;

/**
 * By the part of the email address before the "@", which is itself the name of every account that isn't listed here.
 */
const NAMES = new Map([
  ['you', { login: 'sam-by-the-sea', name: 'Sam Rivers', bio: 'Builds a garden with agents' }],
  ['robin', { login: 'robin-of-next-door', name: 'Robin Field', bio: 'Lives next door and has questions' }],
  ['ada', { login: 'ada-says-yes', name: 'Ada Quill', bio: 'Accepts every friend request at once' }],
  ['noor', { login: 'noor-in-the-garden', name: 'Noor Vale', bio: null }],
]);

export function openConnections(store: RecordStore, accounts: Accounts) {
  const keyOf = (userId: string) => `${accountData(userId)}connections`;

  const firstOf = (userId: string): ConnectedAccounts => {
    const email = accounts.get(userId)?.email ?? '';
    const [login = ''] = email.split('@');
    const names = NAMES.get(login) ?? { login, name: login, bio: null };
    return {
      github: { id: 1, avatar_url: '', ...names },
      wechat: null,
      apple: { id: `apple-${login}`, email },
      connectedServices: ['anthropic', 'gemini', 'openai'],
    };
  };
  const of = (userId: string) => store.get<ConnectedAccounts>(keyOf(userId)) ?? firstOf(userId);

  return {
    of,
    change: (userId: string, change: Partial<ConnectedAccounts>) =>
      store.set(keyOf(userId), { ...of(userId), ...change }),
  };
}
