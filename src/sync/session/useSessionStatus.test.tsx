// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import type { Session } from '../store/types';
import { type SessionStatus, useSessionStatus } from './useSessionStatus';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const MINUTE = 60_000;
const NOW = 1_000 * MINUTE;

const session = (fields: Partial<Session>): Session => ({
  id: 'abc',
  seq: 1,
  createdAt: 0,
  updatedAt: 0,
  active: true,
  activeAt: NOW,
  metadata: null,
  metadataVersion: 0,
  agentState: null,
  agentStateVersion: 0,
  presence: 'online',
  thinking: false,
  thinkingAt: 0,
  draft: null,
  runtimeEffort: 'medium',
  fastMode: false,
  sandboxPolicy: 'unrestricted',
  goal: null,
  goalStatus: null,
  lastTurnError: false,
  unread: false,
  lastReplyTurnId: null,
  activeSubagentCount: 0,
  backgroundRunCount: 0,
  lastMessagePreview: null,
  ...fields,
});

let root: ReturnType<typeof createRoot>;
const statuses: SessionStatus[] = [];

function Probe({ shown }: { shown: Session }) {
  statuses.push(useSessionStatus(shown));
  return null;
}

const draw = (shown: Session): SessionStatus => {
  act(() => root.render(<Probe shown={shown} />));
  return statuses.at(-1) ?? expect.unreachable();
};

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  root = createRoot(document.createElement('div'));
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

test.each([
  [{ presence: 0 }, { statusText: 'last seen just now', isConnected: false, isPulsing: false }],
  [{ thinkingStatus: 'requires_action' }, { statusText: 'permission required', isPulsing: true }],
  [{ thinking: true }, { statusText: 'incubating…', isBusy: true, isPulsing: true }],
  [{ thinking: true, thinkingStatus: 'compressing' }, { statusText: 'compressing conversation…' }],
  [{ backgroundRunCount: 2 }, { statusText: '2 background tasks running', isPulsing: false }],
  [{}, { statusText: 'online', shouldShowStatus: false, isConnected: true }],
] satisfies [Partial<Session>, Partial<SessionStatus>][])('%o shows as %o', (fields, expected) => {
  expect(draw(session(fields))).toMatchObject({ shouldShowStatus: true, ...expected });
});

test('each render updates the time, and keeps the context usage that did not change', () => {
  const away = session({ presence: 0, contextTokens: 10, contextWindowTokens: 100 });
  const first = draw(away);
  vi.setSystemTime(NOW + 5 * MINUTE);
  const second = draw(away);
  expect(second.statusText).toBe('last seen 5 minutes ago');
  expect(second.compressionInfo).toMatchObject({ percentage: 10 });
  expect(second.compressionInfo).toBe(first.compressionInfo);
});
