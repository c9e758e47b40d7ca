import { expect, test, vi } from 'vitest';
import type { NativeAlert } from '@/platform/nativeAlert';
import { failureWords } from '@/text/failureWords';
import { UnansweredChange } from '@/utils/rpcError';
import { ModalManagerClass } from './modalManager';

const nativeAlert = vi.hoisted(() => vi.fn<NativeAlert>());
vi.mock('@/platform/nativeAlert', () => ({ nativeAlert, NATIVE_ALERT_MAX_BUTTONS: 3 }));

test('where the system has alerts, it asks: first the way out, then the way on', async () => {
  const modal = new ModalManagerClass();
  const answer = async (button: number) => {
    const confirmed = modal.confirm('Delete?', undefined, { confirmText: 'Delete', destructive: true });
    nativeAlert.mock.lastCall?.[2]?.[button]?.onPress?.();
    return confirmed;
  };
  expect([await answer(0), await answer(1)]).toEqual([false, true]);
  expect(nativeAlert.mock.lastCall?.[2]).toMatchObject([
    { text: 'Cancel', style: 'cancel' },
    { text: 'Delete', style: 'destructive' },
  ]);
});

test('a message of the transport is replaced by a text for people', () => {
  new ModalManagerClass().alert('Error', 'Socket not connected');
  expect(nativeAlert.mock.lastCall?.[1]).toMatch(/\n\n\(Socket not connected\)$/);
});

test('a change without an answer is never called a failure', () => {
  const { message } = new UnansweredChange('timeout');
  for (const told of [message, `Could not delete: ${failureWords(message)}`]) {
    new ModalManagerClass().alert('Delete failed', told);
    expect(nativeAlert.mock.lastCall?.slice(0, 2)).toEqual(['No answer came', failureWords(message)]);
  }
});

test('an alert with more buttons than the system shows is drawn by the app, with all of them', () => {
  nativeAlert.mockClear();
  const modal = new ModalManagerClass();
  const show = vi.fn(() => 'id');
  modal.setFunctions(show, vi.fn(), vi.fn());
  const buttons = ['Edit', 'Pause', 'Clear', 'Cancel'].map((text) => ({ text }));
  modal.alert('Goal', undefined, buttons);
  expect(show).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: 'alert', buttons }));
  modal.alert('Goal', undefined, buttons.slice(1));
  expect(nativeAlert).toHaveBeenCalledOnce();
});

test('`onClosed` is called once, however the dialog is closed', () => {
  const modal = new ModalManagerClass();
  let count = 0;
  modal.setFunctions(() => `${++count}`, vi.fn(), vi.fn());
  const closed: string[] = [];
  const show = (name: string) =>
    modal.show({ component: () => null, props: {}, onClosed: () => void closed.push(name) });
  modal.dismiss(show('hidden'));
  show('all');
  modal.dismissAll();
  modal.dismissAll();
  expect(closed).toEqual(['hidden', 'all']);
});
