import { beforeEach, expect, test } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { loadSessionDrafts, loadUnsentTexts } from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { noteInComposer } from '@/sync/submissions/unsentTexts';
import { manualClock } from '@/utils/manualClock.fixture';
import { createComposerHolder } from './composerHolder';
import { DRAFT_SAVE_DELAY_MS } from './draftKeeper';

beforeEach(() => {
  defaultKeyValueStore.clearAll();
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
});

const unsent = { sessionId: 'a', id: 'm', text: 'undelivered', keptAt: 0 };
const draft = () => loadSessionDrafts().a ?? '';
const records = () => loadUnsentTexts().map(({ id }) => id);

/** Two windows that show the conversation. */
function openTwo() {
  const clock = manualClock();
  const [one, two] = [createComposerHolder('a', clock), createComposerHolder('a', clock)];
  const takeUnsent = () => {
    one.putUnsentBack([unsent]);
    noteInComposer([unsent]);
  };
  const texts = () => [one.content().text, two.content().text];
  return { one, two, clock, takeUnsent, texts };
}

test('an undelivered message that returns while another window is being typed in stands in both', () => {
  const { one, two, clock, takeUnsent, texts } = openTwo();
  two.type('t');
  one.adoptDraft(draft());
  two.type('typed');
  takeUnsent();
  two.adoptDraft(draft());
  expect(texts()).toEqual(['undelivered\n\nt', 'typed']);
  clock.pass(DRAFT_SAVE_DELAY_MS);
  one.adoptDraft(draft());
  expect(texts()).toEqual(['undelivered\n\ntyped', 'undelivered\n\ntyped']);
});

test('it also does when both drafts are saved at the same moment', () => {
  const { one, two, takeUnsent, texts } = openTwo();
  takeUnsent();
  two.type('t');
  one.adoptDraft('t');
  two.adoptDraft(draft());
  expect(texts()).toEqual(['undelivered\n\nt', 'undelivered\n\nt']);
});

test('what the user removes or sends in either window stays gone', () => {
  const { one, two, clock, takeUnsent, texts } = openTwo();
  takeUnsent();
  two.adoptDraft(draft());
  two.type('undelivered, changed');
  clock.pass(DRAFT_SAVE_DELAY_MS);
  one.adoptDraft(draft());
  expect(texts()).toEqual(['undelivered, changed', 'undelivered, changed']);
  expect(records()).toEqual([]);

  takeUnsent();
  one.takeAway(one.content());
  two.adoptDraft(draft());
  expect(texts()).toEqual(['', '']);
  expect(records()).toEqual([]);
});

test('a draft for which the store has no room stays in the composer, whatever another window saves', () => {
  const { one, takeUnsent } = openTwo();
  const { set } = defaultKeyValueStore;
  defaultKeyValueStore.set = () => {
    throw new Error('The quota has been exceeded');
  };
  try {
    one.type('long thoughts');
    takeUnsent();
    one.adoptDraft(storage.getState().sessions.get('a')?.draft ?? '');
    one.adoptDraft('from elsewhere');
  } finally {
    defaultKeyValueStore.set = set;
  }
  expect(one.content().text).toBe('undelivered\n\nlong thoughts');
  one.saveDraft();
  expect(draft()).toBe('undelivered\n\nlong thoughts');
});

test('a password in a message that comes back shows neither in the composer nor in the draft', () => {
  const { one } = openTwo();
  const answer = { data: { password: 'open sesame' }, source: { hidden: ['password'] } };
  const text = `Sign in\n\n\`\`\`norvo-submit\n${JSON.stringify(answer)}\n\`\`\``;
  const message = { ...unsent, text };
  one.putUnsentBack([message]);
  one.saveDraft();
  expect(one.content().text).toContain('"password":"••••••"');
  expect(draft()).toBe(one.content().text);
  one.takeArrivedAway(message);
  expect(one.content().text).toBe('');
});
