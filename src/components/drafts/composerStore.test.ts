// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { storeSessions, XENA } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { loadSessionDrafts, saveSessionDrafts } from '@/sync/settings/persistence';
import { drawHook } from '@/utils/drawHook.fixture';
import { composerOf, useComposer } from './composerStore';

const FILE = {
  id: 'f',
  name: 'plan.txt',
  mime: 'text/plain',
  size: 1,
  kind: 'file',
  path: '/plan.txt',
} as const;

test('what stood in a conversation that another device has started over goes on in the new one, once', async () => {
  // The machine may list earlier conversations no more.
  saveSessionDrafts({ 'xena-first': 'Left long ago' });
  storeSessions({ id: 'xena-old' }, { id: 'xena-main' });
  const earlier = composerOf('xena-old');
  earlier.type('A long letter');
  earlier.addAttachment({ ...FILE, transfer: { state: 'done', remotePath: '/up/plan.txt' } });
  composerOf('xena-main').type('And more');
  const continuationChain = ['xena-first', 'xena-old', 'xena-main'];
  useWobbaStore.setState({ wobbas: [{ ...XENA, continuationChain }] });

  const text = 'Left long ago\n\nA long letter\n\nAnd more';
  const { now, unmount } = drawHook(() => useComposer('xena-main'));
  await vi.waitFor(() => expect(now().content.attachments).toMatchObject([{ id: 'f' }]));
  expect(now().content.text).toBe(text);
  expect(earlier.content()).toMatchObject({ text: '', attachments: [] });
  expect(loadSessionDrafts()).toEqual({ 'xena-main': text });
  unmount();
  await act(async () => void drawHook(() => useComposer('xena-main')));
  expect(composerOf('xena-main').content().text).toBe(text);
});
