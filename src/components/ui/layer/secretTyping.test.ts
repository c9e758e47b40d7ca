// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { endSecretTyping } from './secretTyping';

afterEach(endSecretTyping);

const press = (key: string, modifiers = {}) =>
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, ...modifiers }));

test.each([
  ['stays with nobody while the user types on', 'a', {}, false],
  ['stays with nobody while AltGr is pressed', 'Control', { ctrlKey: true }, false],
  ['stays with nobody when AltGr types a character', '@', { ctrlKey: true, altKey: true }, false],
  ['stays with nobody when Alt types a character', '@', { altKey: true }, false],
  ['is free once the user has ended it', 'Enter', {}, true],
  ['is free after a shortcut', 'k', { ctrlKey: true }, true],
  ['is free once the user has gone back', 'ArrowLeft', { altKey: true }, true],
])('the focus of a secret whose field has gone %s', (_, key, modifiers, isFree) => {
  document.body.innerHTML = '<input type="password"><textarea></textarea>';
  const [secret, message] = document.querySelectorAll<HTMLElement>('input, textarea');
  secret?.focus();
  press('s');
  secret?.remove();
  press(key, modifiers);
  message?.focus();
  expect(document.activeElement === message).toBe(isFree);
  document.dispatchEvent(new Event('pointerdown'));
  message?.focus();
  expect(document.activeElement).toBe(message);
});

test.each([
  ['that has gone lands in no field for another one', false, false],
  ['goes on in its own field, mounted again', true, false],
  ['that has been sent is followed by the next one', false, true],
])('a secret %s', (_, isMountedAgain, isSent) => {
  document.body.innerHTML = '<input type="password"><input type="password">';
  const [secret, next] = document.querySelectorAll('input');
  secret?.focus();
  press('s');
  secret?.toggleAttribute('readonly', isSent);
  secret?.remove();
  if (isMountedAgain) endSecretTyping();
  next?.focus();
  expect(document.activeElement === next).toBe(isMountedAgain || isSent);
});
