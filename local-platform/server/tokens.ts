/** Access tokens, which the server signs but doesn't store, and refresh tokens, which it stores as hashes. */
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { z } from 'zod';
import type { RecordStore } from '../contract';

export type TokenLives = { accessMs: number; refreshMs: number };

export type TokenAnswer = {
  accessToken: string;
  refreshToken: string;
  /** In seconds, like `refreshExpiresIn`. */
  expiresIn: number;
  refreshExpiresIn: number;
  userId: string;
  machineId?: string;
};

export type RefreshRefusal =
  'refresh_token_invalid' | 'refresh_token_not_found' | 'refresh_token_revoked' | 'refresh_token_mismatch';

export type Tokens = ReturnType<typeof openTokens>;

type RefreshRecord = {
  userId: string;
  /** The installation of the app that received the token. */
  machineId?: string;
  expiresAt: number;
  revoked?: true;
  /** The record key of the token that was exchanged for this one. */
  replaces?: string;
};

const ClaimsSchema = z.object({ sub: z.string(), exp: z.number() });
const HEADER = encoded({ alg: 'HS256', typ: 'JWT' });
const SIGNING_KEY = 'server/signing-key';
const REFRESH_RECORDS = 'server/refresh/';

export function openTokens(store: RecordStore, lives: TokenLives) {
  for (const [key, { expiresAt }] of store.entries<RefreshRecord>(REFRESH_RECORDS)) {
    if (expiresAt <= Date.now()) store.delete(key);
  }

  const replaceKey = () => store.set(SIGNING_KEY, randomBytes(32).toString('base64url'));
  if (!store.get(SIGNING_KEY)) replaceKey();
  const signature = (content: string) =>
    createHmac('sha256', store.get<string>(SIGNING_KEY) ?? '')
      .update(content)
      .digest('base64url');

  const issue = (userId: string, machineId?: string, replaces?: string): TokenAnswer => {
    const now = Date.now();
    // Makes tokens of the same moment differ, since clients recognise a renewed token by its text.
    const claims = {
      sub: userId,
      exp: (now + lives.accessMs) / 1000,
      jti: randomBytes(8).toString('base64url'),
    };
    const content = `${HEADER}.${encoded(claims)}`;
    const refreshToken = randomBytes(32).toString('base64url');
    const record: RefreshRecord = { userId, machineId, expiresAt: now + lives.refreshMs, replaces };
    store.set(refreshKey(refreshToken), record);
    return {
      accessToken: `${content}.${signature(content)}`,
      refreshToken,
      expiresIn: lives.accessMs / 1000,
      refreshExpiresIn: lives.refreshMs / 1000,
      userId,
      machineId,
    };
  };

  return {
    issue,

    readAccess(token: string): { userId: string; expiresAt: number } | null {
      const end = token.lastIndexOf('.');
      const content = token.slice(0, Math.max(end, 0));
      if (!sameText(token.slice(end + 1), signature(content))) return null;
      const claims = ClaimsSchema.parse(
        JSON.parse(Buffer.from(content.split('.')[1] ?? '', 'base64url').toString()),
      );
      const expiresAt = claims.exp * 1000;
      return expiresAt > Date.now() ? { userId: claims.sub, expiresAt } : null;
    },

    refresh(refreshToken: string, machineId?: string): TokenAnswer | RefreshRefusal {
      const key = refreshKey(refreshToken);
      const record = store.get<RefreshRecord>(key);
      if (!record) return 'refresh_token_not_found';
      if (record.revoked) return 'refresh_token_revoked';
      if (record.expiresAt <= Date.now()) return 'refresh_token_invalid';
      if (machineId && record.machineId && machineId !== record.machineId) return 'refresh_token_mismatch';

      // A token becomes invalid when its replacement is used, not when the replacement is sent, because the answer may
      // get lost.
      const replaced = record.replaces && store.get<RefreshRecord>(record.replaces);
      if (record.replaces && replaced) store.set(record.replaces, { ...replaced, revoked: true });
      return issue(record.userId, record.machineId ?? machineId, key);
    },

    /** Invalidates all access tokens signed so far. */
    replaceKey,

    revokeAll(userId: string): void {
      for (const [key, record] of store.entries<RefreshRecord>(REFRESH_RECORDS)) {
        if (record.userId === userId) store.set(key, { ...record, revoked: true });
      }
    },
  };
}

function refreshKey(refreshToken: string): string {
  return REFRESH_RECORDS + createHash('sha256').update(refreshToken).digest('base64url');
}

function encoded(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

function sameText(one: string, other: string): boolean {
  const [a, b] = [Buffer.from(one), Buffer.from(other)];
  return a.length === b.length && timingSafeEqual(a, b);
}
