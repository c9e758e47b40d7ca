/*
 * Follows a machine's profiles and media backends through `buildSources` into cards, and from the
 * cards into quota texts, the model in use for a task and the choices of a menu. The cases share a
 * few builders that parse through the real schemas, so defaults and fallbacks of those schemas
 * take part in the results. `buildSources` has to run first, since `effectiveFor`, `usageOf` and
 * `menuGroups` work on its cards.
 */
import { expect, test } from 'vitest';
import { LlmProfileSchema } from './llmProfile';
import { type MediaBackendInfo, MediaBackendSchema } from './modelBackends';
import { buildSources, type ModelSourcesData, wobbaPickerData } from './modelSources';
import { sourceQuota } from './sourceQuota';
import { effectiveFor, menuGroups, pickValue, startsCollapsed, type UsageRowKey, usageOf } from './usageRows';

/**
 * The name is the id in capitals, so a list of names shows which profiles landed on a card.
 */
const profile = (id: string, fields: object = {}) =>
  LlmProfileSchema.parse({ id, name: id.toUpperCase(), chat: { model: id }, ...fields });
/**
 * Address and masked key together make up the key of a card, unless the profile has a
 * `pickerGroup`.
 */
const ownKey = (id: string, base_url: string, api_key_masked: string, fields: object = {}) =>
  profile(id, { chat: { model: id, base_url, api_key_masked }, ...fields });
/**
 * Candidates count as available here unless a case says otherwise; the schema alone would make a
 * missing `available` false.
 */
const backend = (candidates: object[], selected: string | null = null): MediaBackendInfo =>
  MediaBackendSchema.parse({
    selected,
    candidates: candidates.map((candidate) => ({ available: true, ...candidate })),
  });

/**
 * The default model is "a" and the user is signed in, until `change` overrides it.
 */
const dataOf = (profiles: ModelSourcesData['profiles'], change: Partial<ModelSourcesData> = {}) => ({
  ...wobbaPickerData(profiles, 'a', true),
  ...change,
});

// "a" and "b" share address and key, hence one card, while the other key of "c" gives a second
// card with the same title. "f" and "g" meet in one card because the quota in brackets is cut from
// the group's name. "i" has no "sub-" prefix to read a vendor from and so falls under "other".
test('models stand in the sources that pay for them', () => {
  const profiles = [
    ownKey('a', 'https://api.lab/v1', '••1'),
    ownKey('b', 'https://api.lab/v1', '••1', { quotaUnsupported: true }),
    ownKey('c', 'https://api.lab/v1', '••2', { quotaUnsupported: true, quotaVendor: ' ' }),
    ownKey('d', 'lab', '', { pickerGroup: ' Home ', quotaVendor: 'kimi' }),
    profile('e', { isProxy: true }),
    profile('f', { isProxy: true, pickerGroup: 'Garden (5h 80%)' }),
    profile('g', { sourceType: 'managed', pickerGroup: 'Garden' }),
    profile('sub-codex:h'),
    profile('i', { isSubscription: true }),
  ];
  const data = dataOf(profiles, {
    vendorQuota: { kimi: { buckets: [], windows: { weekly: { usedPercent: 40 } } } },
    managedBalance: 'Balance ¥12.30',
  });
  // The provider's silence is shown only if no profile of the card contradicts it: "a" lacks the
  // flag, so the card of "a" and "b" has no text, while "c" stands alone and gets the sentence.
  // For "d", 40 percent used becomes 60% left.
  const sources = buildSources(data);
  expect(
    sources.map((source) => [
      source.key,
      source.title,
      source.avatar,
      source.models.map(({ name }) => name).join(),
      sourceQuota(source, data, 'neutral')?.text,
    ]),
  ).toEqual([
    ['sub-codex', 'ChatGPT subscription', 'C', 'SUB-CODEX:H', '…'],
    ['sub-other', 'other subscription', 'O', 'I', '…'],
    ['managed', 'Norvo Built-in credits', 'N', 'E', 'Balance ¥12.30'],
    ['managed:Garden', 'Garden', 'G', 'F,G', 'Team · 80% left'],
    ['key:https://api.lab/v1|••1', 'My key · api.lab', 'A', 'A,B', undefined],
    [
      'key:https://api.lab/v1|••2',
      'My key · api.lab',
      'A',
      'C',
      'This provider does not say what is left of its quota.',
    ],
    ['key:group:Home', 'Home', 'H', 'D', '60% left'],
  ]);

  // Signing out disables only what the platform manages; subscriptions and the user's keys remain
  // usable.
  const signedOut = buildSources({ ...data, signedIn: false });
  expect(signedOut.filter(({ usable }) => !usable).map(({ key }) => key)).toEqual([
    'managed',
    'managed:Garden',
  ]);
  // A profile's model takes its availability from the card at the time of building, so the cards
  // must be built anew after a change of sign-in.
  expect(signedOut.find(({ key }) => key === 'managed')?.models[0]?.available).toBe(false);
});

test('media models join the source that pays for them, once each', () => {
  // Subscription candidates join a card that the profiles have made but never create one, so
  // "claude:draw" is dropped. The managed and "byok" ones do create theirs, and a "profile"
  // candidate is skipped because the list has it already.
  const data = dataOf([profile('sub-codex:a')], {
    imageBackend: backend([
      { key: 'codex:draw', label: 'Draw', kind: 'subscription' },
      { key: 'claude:draw', label: 'No such card', kind: 'subscription' },
      { key: 'm1', label: 'Picture', kind: 'managed' },
      { key: 'profile:sub-codex:a', label: 'Listed already', kind: 'profile' },
    ]),
    visionBackend: backend([
      { key: 'm2', label: 'Picture', kind: 'managed' },
      { key: 'mine', label: 'lens', kind: 'byok' },
    ]),
  });
  const models = buildSources(data).map(({ key, title, models }) => [
    key,
    title,
    ...models.map((model) => `${model.key} ${model.caps.join('+')}`),
  ]);
  // "m2" has the label of "m1" on the same card, so it only adds its capability. The entry keeps
  // the key of "m1", as image backends are read before vision backends.
  expect(models).toEqual([
    ['sub-codex', 'ChatGPT subscription', 'profile:sub-codex:a chat', 'media:image:codex:draw image'],
    ['managed', 'Norvo Built-in credits', 'media:image:m1 image+vision'],
    ['media-key:mine', 'My key · lens', 'media:vision:mine vision'],
  ]);
});

const seeing = profile('a', { supportsVision: true });
const blind = profile('b');
const lens = { key: 'lens', label: 'Lens', kind: 'managed' };
const ownFilm = { key: 'film', label: 'Film', kind: 'byok' };

// A lost choice ends differently by task: the light model falls back to the automatic one, while a
// vision model that has gone leaves null and doesn't hand over to the chat model that sees. A key
// of the user's is taken for media only once it is chosen.
test.each<[what: string, row: UsageRowKey, change: Partial<ModelSourcesData>, model: object | null]>([
  ['the default', 'chat', {}, { name: 'A', manual: false }],
  ['a chosen default', 'chat', { defaultIsAutomatic: false }, { name: 'A', manual: true }],
  ['an invalid default', 'chat', { defaultProfileValid: false }, null],
  ['no light model', 'light', {}, { name: 'A', viaChatFallback: true }],
  [
    'a chosen light model that has gone',
    'light',
    {
      lightModel: {
        selected: { profileId: 'gone' },
        auto: { profileId: 'b', lane: 'compress', model: 'Tiny' },
      },
    },
    { name: 'Tiny', key: 'profile:b#compress', manual: false },
  ],
  ['a chat model that sees', 'vision', { visionBackend: backend([lens]) }, { name: 'A', viaChat: true }],
  ['a chosen lens', 'vision', { visionBackend: backend([lens], 'lens') }, { name: 'Lens', manual: true }],
  ['a chosen lens that has gone', 'vision', { visionBackend: backend([lens], 'gone') }, null],
  [
    'a blind chat model',
    'vision',
    {
      defaultProfileId: 'b',
      visionBackend: backend([
        { ...lens, available: false },
        { ...lens, key: 'l2', label: 'L2' },
      ]),
    },
    { name: 'L2', manual: false },
  ],
  [
    'a profile that draws',
    'image',
    { imageBackend: backend([{ key: 'profile:b', kind: 'profile' }]) },
    { name: 'B' },
  ],
  ['a key of the user alone', 'video', { videoBackend: backend([ownFilm]) }, null],
  ['the same, chosen', 'video', { videoBackend: backend([ownFilm], 'film') }, { name: 'Film', manual: true }],
])('the model in use with %s', (_, row, change, expected) => {
  const data = dataOf([seeing, blind], change);
  const effective = effectiveFor(data, buildSources(data), row);
  const { model, ...how } = effective ?? {};
  // A row names just the fields it is about, and null means that no model may be in use.
  if (expected) expect({ ...model, ...how }).toMatchObject(expected);
  else expect(effective).toBeNull();
});

test('a model lists the tasks that use it, and a task the models that can do it', () => {
  const lightModel = { selected: null, auto: { profileId: 'b', lane: 'compress', model: 'Tiny' } };
  const data = dataOf([seeing, blind], { lightModel, visionBackend: backend([lens]) });
  const sources = buildSources(data);
  // The light task counts for "profile:b" itself, although `effectiveFor` gives the model of that
  // lane the key "profile:b#compress". Vision goes to "a", which sees, and so the available lens
  // has no entry.
  expect([...usageOf(data, sources)]).toEqual([
    ['profile:a', ['chat', 'vision']],
    ['profile:b', ['light']],
  ]);
  expect([...usageOf({ ...data, lightModel: undefined }, sources).keys()]).toEqual(['profile:a']);

  const choices = (row: UsageRowKey) =>
    menuGroups(sources, row).flatMap(({ models }) => models.map((model) => pickValue(row, model)));
  // The same model is stored differently by task: its bare id for the light model, the key of a
  // media backend for vision. The lens comes first because managed cards precede those of keys.
  expect([choices('light'), choices('vision'), choices('video')]).toEqual([
    ['a', 'b'],
    ['lens', 'profile:a'],
    [],
  ]);
  // Six models stay open and seven fold, unless the second argument is true.
  expect([startsCollapsed(6, false), startsCollapsed(7, false), startsCollapsed(7, true)]).toEqual([
    false,
    true,
    false,
  ]);
});
