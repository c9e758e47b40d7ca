/*
 * Checks which name is chosen for a source from its labels, and which translation for a language.
 */
import { expect, test } from 'vitest';
import { localizedConnectorName, mountedSourceDisplayName } from './mountedSourceNames';

// Blank names are passed over, and German doesn't fall back to English. "constructor" is a member
// that plain objects inherit, and it must not pass for a name.
test.each([
  ['zh-Hant', { 'zh-Hans': '飞书', zh: ' 飛書 ' }, '飛書'],
  ['pt', { 'zh-Hans': '飞书', 'pt-PT': ' ', 'pt-BR': 'Correio' }, 'Correio'],
  ['de', { de: '', en: 'Mail' }, null],
  ['constructor', {}, null],
])('a name in %s is taken from %o', (language, names, expected) => {
  expect(localizedConnectorName(names, language)).toBe(expected);
});

// With no usable label, the source's id is shown.
test.each([
  [{ instanceName: ' Support ', displayName: 'Mail' }, 'Support'],
  [{ instanceName: ' ', displayNameLocalized: { en: 'Post' }, displayName: 'Mail' }, 'Post'],
  [{ displayNameLocalized: {}, displayName: 'Mail', pluginName: 'mailer' }, 'Mail'],
  [{ displayName: null, pluginName: 'mailer' }, 'mailer'],
  [{}, 'source-1'],
  [null, 'source-1'],
])('a source with the labels %o is shown as %s', (labels, expected) => {
  expect(mountedSourceDisplayName('source-1', labels, 'en')).toBe(expected);
});
