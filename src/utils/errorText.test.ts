import { expect, test } from 'vitest';
import { extractErrorText } from '@/net/networkDiagnostic';
import { buildCrashRecord } from '@/track/crashCapture';
import { describeError } from '@/track/redact';
import { errorText, failureText } from './errorText';
import { loadErrorText } from './loadError';

function parseErrorOf(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    return error;
  }
}

test.each<[string, (failure: unknown) => string]>([
  ['a log', errorText],
  ['a person', failureText],
  ['a failed page', loadErrorText],
  ['the network diagnosis', (cause) => extractErrorText(new Error('sign-in failed', { cause }))],
  ['an event', describeError],
  ['a crash record', (failure) => JSON.stringify(buildCrashRecord(failure, true, '/', 0))],
])('what a parse error quotes stays out of the text for %s', (_reader, textOf) => {
  const error = parseErrorOf('eyJhbGci');
  expect(String(error)).toContain('eyJhbGci');
  expect(textOf(error)).toContain('unreadable answer');
  expect(textOf(error)).not.toContain('eyJhbGci');
});

test.each([
  [new Error('Disk full'), 'Disk full'],
  ['refused by the host', 'refused by the host'],
  [new Error('Local RPC failed: The name is taken'), 'The name is taken'],
  [new Error(''), 'Not saved'],
  [undefined, 'Not saved'],
  [{ code: 7 }, 'Not saved'],
])('a person is told the words of %o, or else the fallback', (failure, text) => {
  expect(failureText(failure, 'Not saved')).toBe(text);
});
