// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { createEmptySessionMessages } from '@/sync/store/emptyRecords';
import { storage } from '@/sync/store/storage';
import { userText } from '@/sync/transcript/items/displayMessages.fixture';
import { SessionInfoCalls } from './SessionInfoCalls';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/live/useFeatureGates', () => ({ useLiveEnabled: () => true }));
vi.mock('@/sync/personas/useWobbas', () => ({ useWobbaForMainThread: () => ({}) }));
vi.mock('@/components/navigation/useOpenConversation', () => ({ openConversation: () => {} }));
vi.mock('@/components/ui/Item', () => ({ Item: ({ title }: { title: string }) => title }));
vi.mock('@/components/ui/ItemGroup', () => ({
  ItemGroup: ({ children }: { children: unknown }) => children,
}));

test('only a transcript that is loaded to its beginning says that there were no calls', () => {
  const host = document.createElement('div');
  const root = createRoot(host);
  const shown = (change: object) => {
    const transcript = { ...createEmptySessionMessages(), ...change };
    act(() => storage.setState({ sessionMessages: new Map([['s', transcript]]) }));
    return host.textContent;
  };
  act(() => root.render(<SessionInfoCalls sessionId="s" machineId="m" />));
  expect(shown({ isLoaded: false })).toBe('');
  expect(shown({ isLoaded: true, hasOlderMessages: true })).toBe('');
  expect(shown({ isLoaded: true, hasOlderMessages: false })).toBe('No calls yet');
  const messages = [{ ...userText('u', 1), text: '[通话记录] 时长 1:05 call-1' }];
  expect(shown({ isLoaded: true, hasOlderMessages: true, messages })).toContain('1:05');
  act(() => root.unmount());
});
