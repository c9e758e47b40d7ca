// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { t } from '@/text';
import { CopyRow } from './ReportOutcome';

const { copyTextToClipboard } = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return { copyTextToClipboard: vi.fn() };
});
vi.mock('@/utils/copyTextToClipboard', () => ({ copyTextToClipboard }));
vi.mock('react-native-safe-area-context', () => ({}));

test('a ticket that could not be copied says so until it is copied', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() => root.render(<CopyRow label="Ticket" value="T-1" />));
  const copy = async (outcome: 'copied' | 'failed') => {
    copyTextToClipboard.mockResolvedValueOnce(outcome);
    await act(async () => document.querySelector<HTMLElement>('button, [role="button"]')?.click());
    return document.querySelector('[role="alert"]')?.textContent;
  };

  expect(await copy('failed')).toContain(t('common.copyFailed'));
  expect(await copy('copied')).toBeUndefined();
  act(() => root.unmount());
});
