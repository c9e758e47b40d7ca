/** A signed-in engine whose server is a function of the test. */
import { vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import type { ServerRequestOptions } from '../socket/serverRequest';
import { createSyncContext, type SyncContext } from './syncContext';

export type Answer = (path: string, options?: ServerRequestOptions) => Promise<Response>;

export function signedInContext(answer: Answer): SyncContext {
  const context = createSyncContext();
  context.setCredentials(credentialsOf('ada', { accessToken: tokenOf('ada') }));
  return { ...context, hasServerAccess: () => true, request: vi.fn(answer) };
}

export function tokenOf(userId: string): string {
  return `-.${btoa(JSON.stringify({ sub: userId }))}.-`;
}
