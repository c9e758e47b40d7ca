// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal';
import { openReportIssue } from './ReportIssueModal';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));

test('the choices survive an alert, during which the dialog is unmounted', async () => {
  const show = vi.spyOn(Modal, 'show').mockReturnValue('id');
  openReportIssue({ machineId: 'm', sessionId: 's', error: { message: 'Broken' } });
  const { component: Dialog, props } = show.mock.lastCall?.[0] ?? expect.fail('no dialog');
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const draw = (key: string) =>
    act(async () => root.render(<Dialog key={key} {...props} onClose={() => {}} />));
  const firstOption = () => document.querySelector<HTMLElement>('[role="checkbox"]');

  await draw('before');
  await act(async () => firstOption()?.click());
  await draw('after');
  expect(firstOption()?.getAttribute('aria-checked')).toBe('false');
  act(() => root.unmount());
});
