/*
 * Checks how reported data becomes a profile, and which fields then give the shown name and
 * picture. Input that fits the schema keeps its values and gains defaults, while input that
 * doesn't fit is replaced by the defaults as a whole. The name and picture cases lay a few fields
 * over those defaults, so each shows one step of the fallback order.
 */
import { expect, test } from 'vitest';
import { getAvatarUrl, getDisplayName, type Profile, profileDefaults, profileParse } from './profile';

const REPORTED = { id: 'u', timestamp: 5, firstName: 'F', lastName: null, avatar: null, github: null };
const GITHUB = { id: 1, login: 'login', name: 'Git Name', avatar_url: 'https://git.test/a', bio: null };
const WECHAT = { openid: 'o', nickname: 'Nick', headimgurl: '' };

test('a profile may lack its newer fields, but not the GitHub account, which may be null', () => {
  // `other` is dropped, but `relay` survives because the schema keeps unknown keys inside `apple`.
  expect(profileParse({ ...REPORTED, apple: { id: 'a', relay: true }, other: 1 })).toEqual({
    ...REPORTED,
    apple: { id: 'a', relay: true },
    email: null,
    username: null,
    wechat: null,
    connectedServices: [],
  });
  const { github: _, ...incomplete } = REPORTED;
  expect(profileParse(incomplete)).toEqual(profileDefaults);
});

test.each<[Partial<Profile>, string | null]>([
  [{ firstName: 'F', lastName: 'L', username: 'user' }, 'F L'],
  [{ firstName: 'F', lastName: '' }, 'F'],
  [{ firstName: '', lastName: '', username: 'user', wechat: WECHAT }, 'user'],
  [{ wechat: WECHAT, github: GITHUB }, 'Nick'],
  [{ github: GITHUB, email: 'e@test' }, 'Git Name'],
  [{ github: { ...GITHUB, name: '' }, email: 'e@test' }, 'login'],
  [{ email: 'e@test' }, 'e@test'],
  [{}, null],
])('%j is shown as %s', (fields, name) => {
  expect(getDisplayName({ ...profileDefaults, ...fields })).toBe(name);
});

test("the account's own picture comes before the linked one", () => {
  // With its `url` emptied, this avatar object still exists, yet the GitHub picture is used.
  const avatar = { width: 1, height: 1, thumbhash: '', path: '', url: 'https://own.test/a' };
  expect(getAvatarUrl({ ...profileDefaults, avatar, github: GITHUB })).toBe('https://own.test/a');
  expect(getAvatarUrl({ ...profileDefaults, avatar: { ...avatar, url: '' }, github: GITHUB })).toBe(
    'https://git.test/a',
  );
});
