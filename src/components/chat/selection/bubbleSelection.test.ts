import { beforeEach, expect, it, vi } from 'vitest';
import { type BubbleSelectionState, createBubbleSelection } from './bubbleSelection';
import { closeMessageSelection, flatMenuItems, useMessageSelectionStore } from './messageSelectionStore';

const copy = vi.fn();

const menu = () => useMessageSelectionStore.getState().menu;
const choose = (wanted: string) =>
  flatMenuItems(menu()?.entries ?? [])
    .find(({ key }) => key === wanted)
    ?.onSelect();
const ON_SECOND_BLOCK = { nativeEvent: { pageY: 150 } };

function bubble(owner: string) {
  const seen = { state: null as BubbleSelectionState | null, quoted: '' };
  const box = { x: 0, y: 100, width: 300, height: 66 };
  const measureBubble = vi.fn(async () => box);
  const selection = createBubbleSelection({
    message: () => ({
      owner,
      markdown: 'first\n\nsecond',
      copyText: 'the whole',
      buildEntries: (api) => [
        { key: 'copy', label: 'Copy message', onSelect: () => {} },
        { key: 'quote', label: 'Quote', onSelect: () => Object.assign(seen, { quoted: api.selectedText() }) },
      ],
      copy,
    }),
    measureBubble,
    measureMarkdown: async () => box,
    show: (state) => Object.assign(seen, { state }),
  });
  selection.blockLayouts.set(0, { y: 0, height: 26 }).set(1, { y: 40, height: 26 });
  return { ...selection, seen, measureBubble, box };
}

beforeEach(() => {
  closeMessageSelection();
  copy.mockReset();
});

it('selects the pressed block, widens to all, and copies what is selected', async () => {
  const a = bubble('a');
  await a.onLongPress(ON_SECOND_BLOCK);
  expect(a.seen.state).toMatchObject({ initial: { start: 7, end: 13 }, nonce: 1 });
  expect(menu()?.anchor).toMatchObject({ y: 140, height: 26 });
  expect(menu()?.entries.map(({ key }) => key)).toEqual(['copy', 'select-all', 'quote']);

  await choose('select-all');
  expect(a.seen.state).toEqual({ initial: { start: 0, end: 13 }, nonce: 2 });
  expect(menu()?.anchor).toMatchObject({ y: 100, height: 66 });

  a.onSelectedTextChange('first', { start: 0, end: 5 }, true);
  expect(menu()?.dragging).toBe(true);
  a.onSelectedTextChange('first', { start: 0, end: 5 }, false);
  await vi.waitFor(() => expect(menu()).toMatchObject({ dragging: false, anchor: { y: 100, height: 26 } }));

  await choose('copy');
  expect(copy).toHaveBeenCalledExactlyOnceWith('first');
  expect([menu(), a.seen.state]).toEqual([null, null]);
});

it("gives a message's own action the text that was selected, though the menu has closed", async () => {
  const a = bubble('a');
  await a.onLongPress(ON_SECOND_BLOCK);
  a.onSelectedTextChange('second', { start: 7, end: 13 });
  choose('quote');
  expect([menu(), a.seen.quoted]).toEqual([null, 'second']);
});

it('copies the whole message from a card', async () => {
  const a = bubble('a');
  await a.openMenuOnly();
  expect(menu()?.entries.map(({ key }) => key)).toEqual(['copy', 'quote']);
  await choose('copy');
  expect(copy).toHaveBeenCalledExactlyOnceWith('the whole');
  expect(a.seen.state).toBeNull();
});

it("ends one bubble's selection with another's menu, which the first can't close", async () => {
  const [a, b] = [bubble('a'), bubble('b')];
  await a.onLongPress();
  await b.onLongPress();
  expect(a.seen.state).toBeNull();
  a.leave('a');
  expect([menu()?.owner, b.seen.state?.nonce]).toEqual(['b', 1]);
});

it.each(['opening', 'moving'])(
  'shows no menu for a bubble that left while it was measured for %s it',
  async (step) => {
    const a = bubble('a');
    if (step === 'moving') await a.onLongPress();
    a.measureBubble.mockImplementation(async () => {
      a.leave('a');
      return a.box;
    });
    await (step === 'moving' ? choose('select-all') : a.onLongPress());
    expect([menu(), a.seen.state]).toEqual([null, null]);
  },
);
