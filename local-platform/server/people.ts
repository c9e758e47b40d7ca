/** The users on the server, and their friendships. */
import type { RecordStore } from '../contract';
import { type Account, type Accounts, accountData } from './accounts';
import type { Connections } from './connections';
import type { Pushes } from './pushes';

/** Relative to the account that stores the record: "requested" by it, or "pending" until it answers. */
type Standing = 'none' | 'requested' | 'pending' | 'friend' | 'rejected';

export type People = ReturnType<typeof openPeople>;

const READY_EMAIL = 'ada@norvo.example';
/** Accounts that exist from the start. `standing` is relative to the owner of the ready-made account. */
const NEIGHBOURS: readonly { email: string; standing: Standing }[] = [
  { email: 'robin@norvo.example', standing: 'pending' },
  { email: 'noor@norvo.example', standing: 'friend' },
  { email: READY_EMAIL, standing: 'none' },
];
const OPPOSITE: Partial<Record<Standing, Standing>> = { requested: 'pending', pending: 'requested' };

export function openPeople({
  store,
  accounts,
  connections,
  pushes,
}: {
  store: RecordStore;
  accounts: Accounts;
  connections: Connections;
  pushes: Pushes;
}) {
  const standingsOf = (userId: string) => `${accountData(userId)}standing/`;
  const standing = (userId: string, otherId: string): Standing =>
    store.get(standingsOf(userId) + otherId) ?? 'none';
  const note = (userId: string, otherId: string, value: Standing) => {
    store.set(standingsOf(userId) + otherId, value);
    store.set(standingsOf(otherId) + userId, OPPOSITE[value] ?? value);
  };

  /** Null for an account that no longer exists. */
  const profile = (userId: string, viewerId: string) => {
    const account = accounts.get(userId);
    if (!account) return null;
    const { github } = connections.of(userId);
    return {
      id: userId,
      firstName: github?.name ?? '',
      lastName: null,
      avatar: null,
      username: github?.login ?? account.email,
      bio: github?.bio ?? null,
      status: standing(viewerId, userId),
    };
  };

  /** Notifies both users, each with their own side of the friendship. */
  const change = (userId: string, otherId: string, value: Standing) => {
    const before = standing(userId, otherId);
    if (before === value) return;
    note(userId, otherId, value);
    const action = value === 'none' ? 'deleted' : before === 'none' ? 'created' : 'updated';
    const event = { t: 'relationship-updated', fromUserId: userId, toUserId: otherId, action };
    const timestamp = Date.now();
    pushes.update(userId, { ...event, status: value, toUser: profile(otherId, userId), timestamp });
    pushes.update(otherId, {
      ...event,
      status: standing(otherId, userId),
      fromUser: profile(userId, otherId),
      timestamp,
    });
  };

  return {
    profile,

    friendsOf: (userId: string) =>
      store
        .entries<Standing>(standingsOf(userId))
        .filter(([, value]) => value !== 'none')
        .flatMap(([key]) => profile(key.slice(standingsOf(userId).length), userId) ?? []),

    search: (query: string, viewerId: string) =>
      accounts
        .all()
        .filter(({ userId }) => connections.of(userId).github?.login.startsWith(query.toLowerCase()))
        .flatMap(({ userId }) => profile(userId, viewerId) ?? []),

    /** Returns false when one of the two has no GitHub account, or doesn't exist. */
    befriend(userId: string, otherId: string): boolean {
      const areKnown = [userId, otherId].every((id) => accounts.get(id) && connections.of(id).github);
      if (!areKnown || userId === otherId) return false;
      const current = standing(userId, otherId);
      if (current === 'pending') change(userId, otherId, 'friend');
      else if (current !== 'friend') change(userId, otherId, 'requested');
      return true;
    },

    /** Also declines a request of the other user. */
    part(userId: string, otherId: string): void {
      change(userId, otherId, standing(userId, otherId) === 'pending' ? 'rejected' : 'none');
    },

    acceptsAtOnce: (userId: string) => accounts.get(userId)?.email === READY_EMAIL,

    /** These accounts have the owner's password, so that the other side can be tried too. */
    settle(owner: Account): void {
      for (const { email, standing: value } of NEIGHBOURS) {
        if (accounts.find(email)) continue;
        const { userId } = accounts.addNeighbour(email, owner);
        if (value !== 'none') note(owner.userId, userId, value);
      }
    },
  };
}
