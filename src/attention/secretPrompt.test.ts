import { expect, test } from 'vitest';
import { testCard } from './cards.fixture';
import { focusTargets, planSecretNotices, secretNoticeText } from './secretNotices';
import {
  parseSecretPrompt,
  parseSecretPromptPreflight,
  promptRequestId,
  reduceSecretPromptEvent,
  type SecretPrompt,
  secretRequestFor,
} from './secretPrompt';

const NOW = 1_000_000;

function prompt(record: Partial<SecretPrompt> = {}): SecretPrompt {
  const read = parseSecretPrompt({ id: 'p', machineId: 'm1', sessionId: 's1', label: 'Key', ...record }, NOW);
  return read ?? expect.fail('not a prompt');
}

test.each([
  [{ id: 1, label: 'Key' }, null],
  [{ id: 'p' }, null],
  ['p', null],
  [
    { id: 'p', label: 'Key', machineId: '', sessionId: '', sink: 'Vault', ownerName: '  ', embedded: 'true' },
    { machineId: null, sessionId: '', sink: 'ephemeral', ownerName: null, embedded: false },
  ],
  [
    { id: 'p', label: 'Key', sink: 'vault', deadlineAt: 'soon', ownerName: ' Pip ' },
    { sink: 'vault', purpose: '', createdAt: NOW, deadlineAt: NOW + 300_000, ownerName: 'Pip' },
  ],
])('a record from a machine: %j', (record, read) => {
  const parsed = parseSecretPrompt(record, NOW);
  if (read) expect(parsed).toMatchObject(read);
  else expect(parsed).toBeNull();
});

test.each([
  [
    'that is kept',
    { facts: [{ kind: 'secret', value: { sink: 'vault', name: 'N' } }] },
    ['c1', 'N', 2 ** 53 - 1],
  ],
  [
    'asked once',
    { correlationId: 'p1', facts: [{ kind: 'secret', value: 'N' }] },
    ['p1', null, NOW + 300_000],
  ],
  ['of nobody', { facts: [{ kind: 'secret', value: {} }] }, null],
])('the prompt of a card %s', (_case, wire, expected) => {
  const made = secretRequestFor(testCard({ kind: 'secret', title: 'Key', ...wire }), [], NOW);
  expect(made && [made.id, made.name, made.deadlineAt]).toEqual(expected);
  if (made) expect(made.label).toBe('Key');
});

test('a card takes only the prompt of its own machine and conversation', () => {
  const card = testCard({ kind: 'secret', correlationId: 'p' });
  const prompts = [prompt({ machineId: 'm2' }), prompt({ sessionId: 's2' }), prompt()];
  expect(secretRequestFor(card, prompts, NOW)).toBe(prompts[2]);
});

test('a check counts only for the very prompt, in a known state', () => {
  const answer = { promptId: 'p', machineId: 'm1', sessionId: 's1', legacyVaultAvailable: true };
  const read = (change: object) => parseSecretPromptPreflight({ ...answer, ...change }, prompt());
  expect(read({ state: 'locked' })).toEqual({ state: 'locked', legacyVaultAvailable: false });
  expect(read({ state: 'uninitialized' })?.legacyVaultAvailable).toBe(true);
  expect(read({ state: 'pending' })).toBeNull();
  expect(read({ state: 'ready', sessionId: 's2' })).toBeNull();
  const { machineId: _, ...withoutMachine } = { ...answer, state: 'ready' };
  expect(parseSecretPromptPreflight(withoutMachine, prompt({ machineId: null }))).toBeNull();
});

test('events add a prompt once, and whatever else happens takes it away', () => {
  const prompts = [prompt()];
  expect(reduceSecretPromptEvent(prompts, 'created', prompt({ label: 'Other' }))).toBe(prompts);
  expect(reduceSecretPromptEvent(prompts, 'refetch', null)).toBe(prompts);
  expect(reduceSecretPromptEvent(prompts, 'answered', prompt({ machineId: 'm2' }))).toEqual([]);
});

test('a notice speaks for all prompts of a persona, and never of what a view shows', () => {
  const prompts = [
    prompt({ id: 'late', wobbaId: 'w', createdAt: 2 }),
    prompt({ id: 'embedded', embedded: true }),
    prompt({ id: 'early', wobbaId: 'w', sessionId: 's2', createdAt: 1 }),
    prompt({ id: 'elsewhere', wobbaId: 'w', machineId: 'm2' }),
    prompt({ id: 'claimed', sessionId: 'in-front' }),
    prompt({ id: 'open', sessionId: 's3', cardId: 'card' }),
  ];
  const plan = planSecretNotices(prompts, {
    announced: new Set(['m1:early']),
    claims: new Map([['in-front', 1]]),
    visibleRequests: new Map([['card', 1]]),
    requestIdOf: (secret) => promptRequestId(secret),
  });
  const ids = (list: readonly SecretPrompt[]) => list.map(({ id }) => id).join();
  expect(plan.groups.map(({ prompts: all, fresh }) => [ids(all), ids(fresh)])).toEqual([
    ['early,late', 'late'],
    ['elsewhere', 'elsewhere'],
  ]);
  expect(plan.seen).toEqual(['m1:late', 'm2:elsewhere', 'm1:claimed', 'm1:open']);
});

test.each([
  [[{ purpose: 'To sync' }], null, 'A secret is needed: Key', 'To sync'],
  [[{ threadName: 'Beds' }], 'Pip', 'Pip in “Beds” needs a secret: Key', ''],
  [[{ threadName: 'Beds' }, { label: 'B' }], 'Pip', 'Pip needs 2 secrets', 'Key、B'],
  [
    ['A', 'B', 'B', 'C', 'D', 'E'].map((label) => ({ label })),
    null,
    '6 secrets are needed',
    'A、B、C and more, 5 in all',
  ],
])('the words of a notice for %j', (records, name, title, message) => {
  expect(secretNoticeText(records.map(prompt), name)).toEqual({ title, message });
});

test("a request for the focus of a secret's field lasts for a minute", () => {
  const wish = { machineId: 'm1', requestId: 'card', promptId: 'p', at: NOW };
  expect(focusTargets(wish, prompt(), NOW + 60_000)).toBe(true);
  expect(focusTargets(wish, prompt(), NOW + 60_001)).toBe(false);
  expect(focusTargets(wish, prompt({ id: 'card', machineId: null }), NOW)).toBe(true);
  expect(focusTargets(wish, prompt({ machineId: 'm2' }), NOW)).toBe(false);
});
