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

/** The ready-made accounts. Others begin without any connection. */
const NAMES = new Map([
  ['you@norvo.example', { login: 'sam-by-the-sea', name: 'Sam Rivers', bio: 'Builds a garden with agents' }],
  [
    'robin@norvo.example',
    { login: 'robin-of-next-door', name: 'Robin Field', bio: 'Lives next door and has questions' },
  ],
  [
    'ada@norvo.example',
    { login: 'ada-says-yes', name: 'Ada Quill', bio: 'Accepts every friend request at once' },
  ],
  ['noor@norvo.example', { login: 'noor-in-the-garden', name: 'Noor Vale', bio: null }],
]);

export function openConnections(store: RecordStore, accounts: Accounts) {
  const keyOf = (userId: string) => `${accountData(userId)}connections`;

  const firstOf = (userId: string): ConnectedAccounts => {
    const email = accounts.get(userId)?.email ?? '';
    const names = NAMES.get(email);
    if (!names) return { github: null, wechat: null, apple: null, connectedServices: [] };
    return {
      github: { id: 1, avatar_url: '', ...names },
      wechat: null,
      apple: { id: `apple-${names.login}`, email },
      connectedServices: ['anthropic', 'gemini', 'openai'],
    };
  };
  const of = (userId: string) => store.get<ConnectedAccounts>(keyOf(userId)) ?? firstOf(userId);

  const change = (userId: string, change: Partial<ConnectedAccounts>) =>
    store.set(keyOf(userId), { ...of(userId), ...change });

  return {
    of,
    change,

    /** The account on the other service is named after the email address. */
    connect(userId: string, service: string): void {
      const email = accounts.get(userId)?.email ?? '';
      const [login = ''] = email.split('@');
      const { github, apple, connectedServices } = of(userId);
      if (service === 'github') {
        change(userId, { github: github ?? { id: 1, avatar_url: '', login, name: login, bio: null } });
      } else if (service === 'apple') {
        change(userId, { apple: apple ?? { id: `apple-${login}`, email } });
      } else change(userId, { connectedServices: [...new Set([...connectedServices, service])] });
    },
  };
}
