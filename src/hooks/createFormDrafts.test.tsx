// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { onHistoryMove } from '@/components/ui/layer/historyMoves';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { drawHook } from '@/utils/drawHook.fixture';
import { createFormDrafts } from './createFormDrafts';

function openForm(drafts = createFormDrafts<string>(), key = 'desk') {
  const { now, unmount } = drawHook(() => drafts.useDraft(key, 'initial'));
  return {
    text: () => now()[0],
    type: (text: string) => act(() => now()[1](text)),
    forget: () => act(() => now()[2]()),
    /** Ends as a save does that began now. */
    save: () => {
      const [, , forget] = now();
      return () => act(forget);
    },
    close: unmount,
    reopen: (other = key) => openForm(drafts, other),
  };
}

test('a form that opens again has what was typed, for the same subject and account', () => {
  const form = openForm();
  form.type('plums');
  form.close();
  expect(form.reopen('laptop').text()).toBe('initial');
  expect(form.reopen().text()).toBe('plums');
  noteAccountChange();
  expect(form.reopen().text()).toBe('initial');
});

test('a save forgets what it has saved, also after the form has closed, and nothing that was typed since', () => {
  const form = openForm();
  form.type('plums');
  const end = form.save();
  form.close();
  const again = form.reopen();
  end();
  expect(again.text()).toBe('initial');

  again.type('pears');
  const endNext = again.save();
  again.type('pears and figs');
  endNext();
  expect(again.text()).toBe('pears and figs');
});

test("only the user cancels a form: a dialog that a browser's Back closes keeps it", () => {
  const form = openForm();
  form.type('plums');
  const stop = onHistoryMove(form.forget);
  dispatchEvent(new Event('popstate'));
  stop();
  expect(form.text()).toBe('plums');
  form.forget();
  expect(form.text()).toBe('initial');
});

test('the browser asks before the user leaves a form with typed words', () => {
  noteAccountChange();
  const leave = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const form = openForm(createFormDrafts<string>((text) => text !== ''));
  form.type('');
  expect(leave()).toBe(true);
  form.type('plums');
  expect(leave()).toBe(false);
  form.forget();
  expect(leave()).toBe(true);
});
