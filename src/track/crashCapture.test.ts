/*
 * Checks the life of a crash record: the installed handler builds and saves it, and takeCrash
 * reads and removes it. A small fake of the runtime's error interface lets a test raise errors
 * through whichever handler is in place.
 */
import { expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import {
  buildCrashRecord,
  type GlobalErrorHandler,
  installCrashCapture,
  saveCrash,
  takeCrash,
} from './crashCapture';

/**
 * Shared by the tests, so each one takes out what it has saved.
 */
const store = openKeyValueStore('crash-test');

function createRuntime() {
  const previous = vi.fn();
  let handler: GlobalErrorHandler = previous;
  const errorUtils = {
    getGlobalHandler: () => handler,
    setGlobalHandler: (next: GlobalErrorHandler) => {
      handler = next;
    },
  };
  return { errorUtils, previous, raise: (error: unknown, isFatal: boolean) => handler(error, isFatal) };
}

test('a fatal error is saved once and still reaches the earlier handler', () => {
  const { errorUtils, previous, raise } = createRuntime();
  expect(
    installCrashCapture(
      errorUtils,
      () => store,
      () => '/inbox',
      () => 5,
    ),
  ).toBe(true);
  raise(new Error('harmless'), false);
  expect(takeCrash(store)).toBeNull();
  raise(new TypeError('boom'), true);
  expect(takeCrash(store)).toMatchObject({ at: 5, fatal: true, message: 'TypeError: boom', route: '/inbox' });
  expect(takeCrash(store)).toBeNull();
  expect(previous.mock.calls).toEqual([
    [new Error('harmless'), false],
    [new TypeError('boom'), true],
  ]);
});

// The store fails inside the handler's own try block, so the earlier handler is still called
// afterwards.
test('a failure to save keeps no error from the earlier handler', () => {
  const { errorUtils, previous, raise } = createRuntime();
  const openStore = () => {
    throw new Error('no storage');
  };
  installCrashCapture(errorUtils, openStore, () => '/');
  raise('boom', true);
  expect(previous).toHaveBeenCalledWith('boom', true);
  expect(installCrashCapture(undefined, openStore, () => '/')).toBe(false);
});

// The heading is removed before the stack is split; otherwise its second line, "lines", would
// count as a frame. The route keeps 120 characters, the slash and 119 more.
test('a record holds the heading and the top six frames', () => {
  const frames = Array.from({ length: 8 }, (_, index) => `at f${index}`);
  const error = new TypeError('two\nlines');
  error.stack = `TypeError: two\nlines\n\n  ${frames.join('\n  ')}`;
  expect(buildCrashRecord(error, true, `/${'x'.repeat(200)}`, 1)).toEqual({
    at: 1,
    fatal: true,
    message: 'TypeError: two\nlines',
    stack: frames.slice(0, 6).join(' | '),
    route: `/${'x'.repeat(119)}`,
  });
  expect(buildCrashRecord({ code: 3 }, true, '', 1)).toMatchObject({ message: '{"code":3}', stack: '' });
  // JSON.stringify gives undefined for undefined, so the text comes from String.
  expect(buildCrashRecord(undefined, true, '', 1).message).toBe('undefined');
});

// Wrong or missing optional fields take their defaults, but a record without a time is refused. It
// is deleted before it is parsed, so it cannot return.
test('a damaged record is repaired where it can be and else discarded for good', () => {
  store.set('last-fatal-js-error', '{"at":1,"message":"boom","fatal":"yes","stack":3}');
  expect(takeCrash(store)).toEqual({ at: 1, message: 'boom', fatal: false, stack: '', route: '' });
  store.set('last-fatal-js-error', '{"message":"boom"}');
  expect(takeCrash(store)).toBeNull();
  saveCrash(store, buildCrashRecord('boom', true, '/', 1));
  expect(takeCrash(store)?.message).toBe('boom');
});
