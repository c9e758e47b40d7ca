/*
 * Checks how the text of a failure is sorted into kinds, and that the kind survives when errors
 * are turned into texts and back. The same text may mean different things by its source: an answer
 * from the machine, a call that failed, or the host of the daemon.
 */
import { expect, test } from 'vitest';
import { failureText } from './errorText';
import { refusalOf } from './refusalOf';
import {
  asRpcError,
  failedCallError,
  isUnansweredChange,
  type RpcErrorKind,
  refusalError,
  rpcErrorKind,
  UnansweredChange,
} from './rpcError';

// The second column is the kind when the text comes as an answer, the third when the call itself
// failed. They differ where a known phrase is merely part of a longer answer.
test.each<[text: string, refused: RpcErrorKind, failed: RpcErrorKind]>([
  ['Target machine is offline: desk', 'machine-offline', 'machine-offline'],
  ['RPC method not available', 'machine-not-connected', 'machine-not-connected'],
  ['Target socket disconnected', 'machine-disconnected', 'machine-disconnected'],
  ['Unknown method: list-plums', 'unknown-method', 'unknown-method'],
  ['No handler registered for plum:sendMessage', 'no-handler', 'no-handler'],
  ['socket has been disconnected', 'disconnected', 'disconnected'],
  ['Socket not connected', 'unsent', 'unsent'],
  ['operation has timed out', 'timeout', 'timeout'],
  ['Timeout', 'timeout', 'timeout'],
  ['timeout of 30000ms exceeded', 'refused', 'timeout'],
  // An answer proves that the machine was reached, whatever its text mentions.
  ['Ada said: RPC method not available', 'refused', 'machine-not-connected'],
  ['The printer says: socket has been disconnected', 'refused', 'disconnected'],
  ['npm test timed out', 'refused', 'timeout'],
  ['No such plum', 'refused', 'refused'],
])('"%s" is a refusal of kind %s, and the failure of a call of kind %s', (text, refused, failed) => {
  expect(refusalError(text).kind).toBe(refused);
  expect(failedCallError(text).kind).toBe(failed);
  // For a plain error whose text fits no known failure, `rpcErrorKind` gives no kind, which the
  // table lists as `refused`.
  expect(rpcErrorKind(new Error(text)) ?? 'refused').toBe(failed);
});

test.each<[text: string, RpcErrorKind]>([
  ['Connection reset by peer (os error 104)', 'disconnected'],
  ['Broken pipe', 'disconnected'],
  ['Local daemon connection closed before it answered', 'disconnected'],
  ['The printer says: connection reset', 'refused'],
])('"%s" from the host of the daemon beside the app is a failure of kind %s', (text, kind) => {
  expect(asRpcError(text).kind).toBe(kind);
});

// Folding leaves nothing but a text of the error, so its class has to be recognized again from the
// words.
test('an unanswered change stays one when an operation folds it into an answer', () => {
  const change = new UnansweredChange(failedCallError('operation has timed out'));
  // There is no `error` field, so `refusalOf` falls back to `message`.
  const answer = { success: false, message: failureText(change) };
  expect(refusalOf(answer)).toBeInstanceOf(UnansweredChange);
  expect(refusalOf(answer)?.message).toBe(change.message);
  // The error and its text are both recognized, but not the bare timeout that it was made from:
  // that alone doesn't say that a change was under way.
  expect([change, String(change), 'operation has timed out'].map(isUnansweredChange)).toEqual([
    true,
    true,
    false,
  ]);
});
