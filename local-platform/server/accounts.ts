import { randomBytes, randomUUID, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { RecordStore } from '../contract';

export type Account = {
  userId: string;
  email: string;
  passwordHash: string;
  updatedAt: number;
  /** Set on accounts that the server itself creates, so that there is somebody to befriend. */
  isNeighbour?: true;
};

export type Accounts = ReturnType<typeof openAccounts>;

export const PASSWORD_MIN_LENGTH = 8;
const HASH_BYTES = 32;

const derive = promisify<string, Buffer, number, Buffer>(scrypt);

export function openAccounts(store: RecordStore) {
  const get = (userId: string) => store.get<Account>(`server/account/${userId}`);
  const find = (email: string) => get(store.get<string>(emailKey(email)) ?? '');
  const save = (account: Account): Account => {
    store.set(`server/account/${account.userId}`, account);
    store.set(emailKey(account.email), account.userId);
    return account;
  };
  const added = (email: string, passwordHash: string): Account =>
    save({ userId: randomUUID(), email: normalized(email), passwordHash, updatedAt: Date.now() });

  const signIn = async (email: string, password: string): Promise<Account | null> => {
    const account = find(email);
    return account && (await matches(password, account.passwordHash)) ? account : null;
  };

  return {
    get,
    find,
    signIn,
    all: () => store.entries<Account>('server/account/').map(([, account]) => account),

    /** Adds an account with the same password as `owner`. */
    addNeighbour: (email: string, { passwordHash }: Account): Account =>
      save({ ...added(email, passwordHash), isNeighbour: true }),

    /** Returns null when the address is taken. */
    async create(email: string, password: string): Promise<Account | null> {
      const passwordHash = await hash(password);
      // Search only after the wait: of two sign-ups with one address, only the first may succeed.
      return find(email) ? null : added(email, passwordHash);
    },

    async setPassword(userId: string, password: string): Promise<void> {
      const passwordHash = await hash(password);
      const account = get(userId);
      if (account) save({ ...account, passwordHash, updatedAt: Date.now() });
    },

    /** Returns the account with this address, which is created or gets this password if necessary. */
    async ensure(email: string, password: string): Promise<Account> {
      const account = await signIn(email, password);
      if (account) return account;
      const passwordHash = await hash(password);
      const known = find(email);
      return known ? save({ ...known, passwordHash }) : added(email, passwordHash);
    },

    /** Removes the account with all its data on the server. */
    remove(userId: string): void {
      const account = get(userId);
      if (!account) return;
      store.delete(emailKey(account.email));
      store.delete(`server/account/${userId}`);
      for (const [key] of store.entries(accountData(userId))) store.delete(key);
    },
  };
}

/** The key prefix under which the server stores an account's data. */
export function accountData(userId: string): string {
  return `server/data/${userId}/`;
}

const normalized = (email: string) => email.trim().toLowerCase();
const emailKey = (email: string) => `server/email/${normalized(email)}`;

async function hash(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, HASH_BYTES);
  return `${salt.toString('base64')}:${key.toString('base64')}`;
}

async function matches(password: string, passwordHash: string): Promise<boolean> {
  const [salt = '', key = ''] = passwordHash.split(':');
  const derived = await derive(password, Buffer.from(salt, 'base64'), HASH_BYTES);
  return timingSafeEqual(derived, Buffer.from(key, 'base64'));
}
