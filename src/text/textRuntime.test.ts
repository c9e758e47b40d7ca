import { expect, test, vi } from 'vitest';
import type { LanguageCode } from './languageCodes';
import { createTextRuntime } from './textRuntime';
import type { TextTable } from './textTable';

const english: TextTable = {
  greeting: { hello: 'Hello', bye: 'Bye', named: ({ name }: { name: string }) => `Hello ${name.trim()}` },
};

/** A runtime whose tables arrive when the test says so. */
function startRuntime(preferredLanguage: string | null = null) {
  const waiting = new Map<
    LanguageCode,
    { resolve: (table: TextTable) => void; reject: (error: Error) => void }
  >();
  const load = (code: LanguageCode) => () =>
    new Promise<TextTable>((resolve, reject) => {
      waiting.set(code, { resolve, reject });
    });
  const runtime = createTextRuntime({
    english,
    tables: { de: load('de'), fr: load('fr') },
    deviceLocales: () => [{ languageTag: 'en-GB' }],
    preferredLanguage,
  });
  const arrive = (code: LanguageCode, table: TextTable | Error) => {
    if (table instanceof Error) waiting.get(code)?.reject(table);
    else waiting.get(code)?.resolve(table);
    return new Promise(setImmediate);
  };
  return { runtime, arrive };
}

test.each<[string, object | undefined, string]>([
  ['greeting.hello', undefined, 'Hallo'],
  ['greeting.bye', undefined, 'Bye'],
  ['greeting.named', { name: 'Ada ' }, 'Hello Ada'],
  ['greeting.named', undefined, 'greeting.named'],
  ['greeting.named', {}, 'greeting.named'],
  ['greeting', undefined, 'greeting'],
  ['greeting.hello.length', undefined, 'greeting.hello.length'],
  ['greeting.constructor', undefined, 'greeting.constructor'],
  ['nowhere.at.all', undefined, 'nowhere.at.all'],
  ['', undefined, ''],
])('German over English: %s with %o', async (key, params, text) => {
  const { runtime, arrive } = startRuntime('de');
  await arrive('de', { greeting: { hello: 'Hallo' } });
  expect(runtime.lookUp(key, params)).toBe(text);
});

test('a new language counts at once, and its texts replace the old ones when they arrive', async () => {
  const { runtime, arrive } = startRuntime();
  const seen: string[] = [];
  const listen = (name: string) => () =>
    seen.push(`${name} ${runtime.texts().language} ${runtime.lookUp('greeting.hello')}`);
  runtime.subscribe(listen('first'));
  const stop = runtime.subscribe(listen('second'));

  runtime.setLanguage('de');
  expect(seen).toEqual(['first de Hello', 'second de Hello']);
  stop();
  await arrive('de', { greeting: { hello: 'Hallo' } });
  expect(seen.slice(2)).toEqual(['first de Hallo']);
});

test('texts that arrive after another choice are not shown', async () => {
  const { runtime, arrive } = startRuntime('de');
  runtime.setLanguage('fr');
  await arrive('fr', { greeting: { hello: 'Bonjour' } });
  await arrive('de', { greeting: { hello: 'Hallo' } });
  expect(runtime.lookUp('greeting.hello')).toBe('Bonjour');
});

test('texts that cannot be fetched are English, and are fetched again at the next choice', async () => {
  const { runtime, arrive } = startRuntime('de');
  await arrive('de', new Error('offline'));
  await runtime.ready();
  expect([runtime.texts().language, runtime.lookUp('greeting.hello')]).toEqual(['de', 'Hello']);

  runtime.setLanguage('de');
  await arrive('de', { greeting: { hello: 'Hallo' } });
  expect(runtime.lookUp('greeting.hello')).toBe('Hallo');
});

test('anything but a language follows the device, and the current language is no change', () => {
  const { runtime } = startRuntime('ja');
  expect(runtime.texts().language).toBe('ja');
  const listener = vi.fn();
  runtime.subscribe(listener);

  runtime.setLanguage('pl');
  expect(runtime.texts().language).toBe('en');
  for (const code of [null, '', 'en', 'valueOf']) runtime.setLanguage(code);
  expect(listener).toHaveBeenCalledTimes(1);
});
