import { expect, test } from 'vitest';
import { mapInputKey } from '@/components/ui/inputViewport';
import { type ComposerKeyContext, composerKeyAction } from './composerKeys';

const DESKTOP: ComposerKeyContext = {
  dictationBlocked: false,
  menuOpen: false,
  canAbort: false,
  isDesktop: true,
  enterToSend: true,
  isAgentWorking: false,
  hasContent: true,
};
const working = { isAgentWorking: true, canAbort: true };
const phone = { isDesktop: false };
const linesByEnter = { enterToSend: false };
const menuOpen = { menuOpen: true };

/** Parses a key such as "Shift+Tab". "Mod" stands for Ctrl. */
function action(keys: string, context: Partial<ComposerKeyContext>) {
  const [key = '', ...modifiers] = keys.split('+').reverse();
  const [shiftKey, ctrlKey] = [modifiers.includes('Shift'), modifiers.includes('Mod')];
  const event = mapInputKey({ key, shiftKey, ctrlKey });
  return event && composerKeyAction(event, { ...DESKTOP, ...context });
}

test.each<[string, Partial<ComposerKeyContext>, string | null]>([
  ['Enter', {}, 'send'],
  ['Shift+Enter', {}, null],
  ['Enter', linesByEnter, null],
  ['Mod+Enter', linesByEnter, 'send'],
  ['Mod+Enter', working, 'steer'],
  ['Mod+Enter', { hasContent: false }, 'steer'],
  ['Enter', phone, null],
  ['Mod+Enter', phone, null],
  ['Tab', {}, null],
  ['Shift+Tab', {}, 'cyclePermissionMode'],
  ['Escape', {}, null],
  ['Escape', working, 'abort'],
  ['ArrowUp', working, null],
  ['Escape', { ...working, ...menuOpen }, 'closeMenu'],
  ['Enter', { ...phone, ...menuOpen }, 'chooseEntry'],
  ['Tab', menuOpen, 'chooseEntry'],
  ['Shift+Tab', menuOpen, 'cyclePermissionMode'],
  ['ArrowUp', menuOpen, 'previousEntry'],
  ['ArrowDown', menuOpen, 'nextEntry'],
  ['ArrowLeft', menuOpen, null],
  ['Enter', { dictationBlocked: true, ...menuOpen }, 'swallow'],
])('%s with %o: %s', (keys, context, expected) => {
  expect(action(keys, context)).toBe(expected);
});
