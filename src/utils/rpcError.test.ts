import { expect, test } from 'vitest';
import { type RpcErrorKind, refusalError, rpcErrorKind } from './rpcError';

test.each<[text: string, refused: RpcErrorKind, thrown: RpcErrorKind | null]>([
  ['Target machine is offline: desk', 'machine-offline', 'machine-offline'],
  ['RPC method not available', 'machine-not-connected', 'machine-not-connected'],
  ['Target socket disconnected', 'machine-disconnected', 'machine-disconnected'],
  ['Unknown method: list-plums', 'unknown-method', 'unknown-method'],
  ['No handler registered for plum:sendMessage', 'no-handler', 'no-handler'],
  ['socket has been disconnected', 'disconnected', 'disconnected'],
  ['operation has timed out', 'timeout', 'timeout'],
  ['Timeout', 'timeout', 'timeout'],
  // An answer proves that the machine was reached, whatever its text mentions.
  ['The printer says: socket has been disconnected', 'refused', 'disconnected'],
  ['npm test timed out', 'refused', 'timeout'],
  ['No such plum', 'refused', null],
])('"%s" refuses a call as %s, and is thrown as %s', (text, refused, thrown) => {
  expect(refusalError(text).kind).toBe(refused);
  expect(rpcErrorKind(new Error(text))).toBe(thrown);
});
