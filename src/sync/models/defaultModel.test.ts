/*
 * Checks how a machine's refusal over its default model is parsed and worded, and how its report
 * becomes a stored default. Expected messages come from the same `t` keys that the code looks up,
 * so rewording a text breaks nothing here.
 */
import { expect, test } from 'vitest';
import { t } from '@/text';
import {
  defaultModelInvalidMessage,
  parseDefaultModelInvalidError,
  storedDefaultModel,
} from './defaultModel';

const params = { kind: 'defaultModelInvalid', profileId: 'fast', reason: 'notSignedIn' };
const detail = { ...params, profileName: null };

// Reasons are compared strictly with a fixed list, so 'toString' matches nothing. JSON counts only
// under `error` or `errorParams`; as the whole value it is refused.
test.each<[string, unknown, unknown]>([
  [
    'a record',
    { errorKind: 'defaultModelInvalid', errorParams: { ...params, profileName: 'Fast' } },
    { ...detail, profileName: 'Fast' },
  ],
  ['the JSON of an error text', { error: JSON.stringify(params) }, detail],
  ['a plain error text', { error: 'Out of memory' }, null],
  ['an error of another kind', { errorKind: 'quota', errorParams: params }, null],
  ['an unknown reason', { errorParams: { ...params, reason: 'toString' } }, null],
  ['no record', JSON.stringify(params), null],
])('a refusal is read from %s', (_, value, expected) => {
  expect(parseDefaultModelInvalidError(value)).toEqual(expected);
});

// Only 'proxy-auto' itself or an id that begins with 'proxy-auto:' gets the automatic text, so
// 'proxy-automatic' is merely retired. An empty name gives way to the id.
test.each([
  [
    { profileId: 'proxy-auto:fast', reason: 'retired' },
    t('profiles.defaultModelInvalid.autoRetired', { name: 'proxy-auto:fast' }),
  ],
  [
    { id: 'proxy-automatic', name: 'Old', reason: 'retired' },
    t('profiles.defaultModelInvalid.retired', { name: 'Old' }),
  ],
  [
    { profileId: 'a', profileName: '', reason: 'missingCredential' },
    t('profiles.defaultModelInvalid.missingCredential', { name: 'a' }),
  ],
  [{ profileId: 'a', reason: 'sleepy' }, undefined],
])('%o is told by name', (model, message) => {
  expect(defaultModelInvalidMessage(model)).toBe(message);
});

// A status with an id outranks `defaultProfileId`, and a reason makes the default invalid even
// beside `valid: true`.
test.each([
  [{ defaultProfileId: 'a' }, { id: 'a', valid: true }],
  [
    { defaultProfileId: 'a', defaultProfileStatus: { id: 'b', name: 'B' } },
    { id: 'b', valid: true, name: 'B' },
  ],
  [{ defaultProfileStatus: { id: 'b', valid: true, reason: 'retired' } }, { id: 'b', valid: false }],
  [{ defaultProfileStatus: { id: 'b', valid: false } }, { id: 'b', valid: false, reason: null }],
])('a machine that reports %o keeps the default %o', (report, expected) => {
  expect(storedDefaultModel(report)).toMatchObject(expected);
});

test('an empty id is no default', () => {
  expect(storedDefaultModel({ defaultProfileId: '' })).toBeNull();
});
