/*
 * Checks which tool calls count as requests to the user and which id a request gets. The large
 * table runs interactionRequestId on results given as objects or as JSON text, with and without an
 * expected machine. The other two tests cover the plain yes-or-no question and the strict parsing
 * of a locator.
 */
import { expect, test } from 'vitest';
import {
  interactionRequestId,
  isInteractionRequestToolCall,
  parseInteractionLocator,
} from './interactionRequests';

const locator = { type: 'interaction', version: 1, machineId: 'M', requestId: 'R' };
const located = { interaction: { locator } };

// Ids that contradict each other give null, but a blank one counts as absent. A locator that is
// present must be valid: null as locator refuses even card C, while an interaction without a
// locator falls back to C and ignores the machine. Without an expected machine, any locator's
// machine is accepted.
test.each<[string, unknown, string | undefined, string | null]>([
  ['decision', '{"cardId":"C"}', undefined, 'C'],
  ['decision', { cardId: 'C', requestId: 'R' }, undefined, null],
  ['decision', { cardId: ' ', requestId: 'R' }, undefined, 'R'],
  ['decision', 'no JSON', undefined, null],
  ['decision', [{ cardId: 'C' }], undefined, null],
  [' Confirm_Action ', located, 'M', 'R'],
  ['confirm_action', located, undefined, 'R'],
  ['confirm_action', located, 'other', null],
  ['confirm_action', { ...located, cardId: 'C' }, 'M', null],
  ['confirm_action', { interaction: {}, cardId: 'C' }, 'other', 'C'],
  ['confirm_action', { interaction: { locator: null }, cardId: 'C' }, 'M', null],
  ['Bash', { permissionPending: true, cardId: 'C' }, undefined, 'C'],
  ['Bash', { permissionPending: false, cardId: 'C' }, undefined, null],
  ['Bash', { permissionPending: true }, undefined, null],
])('a call of "%s" with the result %j asks on machine %s for %s', (name, result, machineId, id) => {
  expect(interactionRequestId(name, result, machineId)).toBe(id);
});

test('a call that waits for a permission on the machine is a request too', () => {
  expect(isInteractionRequestToolCall('ask_user', undefined)).toBe(true);
  expect(isInteractionRequestToolCall('Bash', '{"permissionPending":true,"cardId":"C"}')).toBe(true);
  // The bare word is not a JSON object, so it does not turn Bash into a request.
  expect(isInteractionRequestToolCall('Bash', 'permissionPending')).toBe(false);
});

test('a locator names a machine and a request by sound ids', () => {
  const withId = (requestId: unknown) => parseInteractionLocator({ ...locator, requestId, extra: 1 });
  // The extra field is gone, because the parser builds a new object from the known fields.
  expect(withId('a.b:c')).toEqual({ ...locator, requestId: 'a.b:c' });
  expect(withId('a'.repeat(256))).not.toBeNull();
  // An id has at most 256 characters and starts with a letter, digit, underscore or hyphen. The
  // trailing line break must fail as well.
  for (const id of ['a'.repeat(257), '.a', '', 'a/b', 'a\n', 1]) expect(withId(id)).toBeNull();
  expect(parseInteractionLocator({ ...locator, version: '1' })).toBeNull();
});
