import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { createDraftKeeper, DRAFT_SAVE_DELAY_MS } from './draftKeeper';

function setUp(stored = '') {
  const clock = manualClock();
  const saved: string[] = [];
  const keeper = createDraftKeeper(stored, { save: (text) => saved.push(text) > 0, show: () => {} }, clock);
  return { clock, saved, keeper };
}

test('the first character and clearing the draft are stored at once, other changes after a pause', () => {
  const { clock, saved, keeper } = setUp();
  for (const text of [' ', ' h', ' he', ' hey']) keeper.type(text);
  expect(saved).toEqual([' h']);
  clock.pass(DRAFT_SAVE_DELAY_MS);
  expect(saved).toEqual([' h', ' hey']);

  keeper.type(' hey you');
  keeper.type('');
  clock.pass(DRAFT_SAVE_DELAY_MS);
  expect(saved).toEqual([' h', ' hey', '']);
});

test('leaving stores a change that was still waiting, and nothing if nothing was typed', () => {
  const { saved, keeper } = setUp('old');
  keeper.flush();
  keeper.type('older');
  keeper.flush();
  expect(saved).toEqual(['older']);
});

test('a draft that was written elsewhere is adopted, but never replaces text that is not stored yet', () => {
  const { clock, saved, keeper } = setUp();
  keeper.adopt('put back');
  expect(keeper.text()).toBe('put back');
  keeper.type('put back, and more');
  keeper.adopt('from elsewhere');
  expect(keeper.text()).toBe('put back, and more');
  clock.pass(DRAFT_SAVE_DELAY_MS);
  expect(saved).toEqual(['put back, and more']);
  keeper.adopt('');
  expect(keeper.text()).toBe('');
});
