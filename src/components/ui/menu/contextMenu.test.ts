import { beforeEach, describe, expect, it, vi } from 'vitest';
import { type ContextMenuEntry, ContextMenuManagerClass, type ContextMenuSubmenu } from './contextMenu';
import { flyoutEntries, placeContextMenu, placeFlyout } from './menuLayout';

// The rows are lower for a mouse than for a finger.
vi.mock('@/platform/canHover', () => ({ canHover: true }));

const host = vi.hoisted(() => ({ inside: true, invoke: vi.fn() }));
vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.inside,
  invokeDesktopHost: host.invoke,
}));

let ran: string[] = [];
const item = (key: string, more = {}) => ({ key, label: key, onSelect: () => ran.push(key), ...more });
const submenu = (key: string, ...items: ContextMenuEntry[]): ContextMenuSubmenu => ({
  type: 'submenu',
  key,
  label: key,
  items,
});
const LINE = { type: 'separator', key: 'line' } as const;
const point = { x: 10, y: 20 };

beforeEach(() => {
  ran = [];
  host.inside = true;
  host.invoke.mockReset();
});

describe("the desktop host's menu", () => {
  it('receives neither icons nor actions', async () => {
    host.invoke.mockResolvedValue(null);
    const entries = [
      item('a', { icon: 'add', checked: false }),
      LINE,
      submenu('more', item('b', { destructive: true })),
    ];
    await new ContextMenuManagerClass().openNative({ point, entries });
    const b = { type: 'item', key: 'b', label: 'b', destructive: true, disabled: false };
    expect(host.invoke.mock.calls[0]?.[1]).toStrictEqual({
      ...point,
      entries: [
        { type: 'item', key: 'a', label: 'a', destructive: false, disabled: false, checked: false },
        LINE,
        { type: 'submenu', key: 'more', label: 'more', items: [b] },
      ],
    });
  });

  it.each([
    ['inner', ['inner']],
    ['twice', ['later']],
    ['off', []],
    ['more', []],
    ['unknown', []],
    [new Error('no menu'), []],
  ])('answering %s runs %j', async (answer, expected) => {
    host.invoke.mockImplementation(() =>
      answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer),
    );
    const later = { ...item('later'), key: 'twice' };
    const entries = [item('twice'), item('off', { disabled: true }), submenu('more', item('inner'), later)];
    await new ContextMenuManagerClass().openNative({ point, entries });
    expect(ran).toEqual(expected);
  });

  it('ignores the answer of a menu that was replaced by another', async () => {
    const menu = new ContextMenuManagerClass();
    host.invoke.mockResolvedValueOnce('first').mockResolvedValueOnce('second');
    await Promise.all(['first', 'second'].map((key) => menu.openNative({ point, entries: [item(key)] })));
    expect(ran).toEqual(['second']);
  });

  it('is not used for a popover, nor outside the host', () => {
    const menu = new ContextMenuManagerClass();
    const show = vi.fn();
    menu.setFunctions(show, () => {});
    menu.open({ point, entries: [], presentation: 'popover' });
    host.inside = false;
    menu.open({ point, entries: [] });
    expect([show.mock.calls.length, host.invoke.mock.calls.length]).toEqual([2, 0]);
  });
});

describe('the drawn menu', () => {
  const viewport = { left: 8, top: 8, right: 792, bottom: 592 };
  const items = (count: number) => Array.from({ length: count }, (_, index) => item(`${index}`));
  const anchor = { x: 50, y: 100, width: 80, height: 40 };

  it.each([
    ['at the point', { x: 100, y: 100 }, 3, { left: 100, top: 100 }],
    ['above and left of a point in the corner', { x: 790, y: 590 }, 3, { left: 572, top: 470 }],
    ['under its anchor', { x: 60, y: 110, anchor }, 3, { left: 50, top: 140 }],
    ['at a point below its anchor', { x: 60, y: 150, anchor }, 3, { left: 50, top: 150 }],
    ['within the room that a long one has', { x: 100, y: 400 }, 30, { top: 8, maxHeight: 392 }],
  ])('is placed %s', (_where, at, count, place) => {
    expect(placeContextMenu({ point: at, entries: items(count) }, viewport)).toMatchObject(place);
  });

  it.each([
    ['right of it', 100, 792, { left: 322, top: 194 }],
    ['left of it at the edge', 560, 792, { left: 358, top: 194 }],
    ['under its row on a phone', 100, 382, { left: 182, top: 234 }],
  ])('places its flyout %s', (_where, left, right, place) => {
    const menu = { left, top: 100, width: 220, maxHeight: 400 };
    expect(placeFlyout(menu, 200, 86, { ...viewport, right })).toMatchObject(place);
  });

  it('flattens one more level into a flyout, without icons', () => {
    const deep = submenu(
      'deep',
      item('b', { icon: 'add', disabled: true }),
      LINE,
      submenu('deeper', item('c')),
    );
    const [a, b, ...rest] = flyoutEntries(submenu('more', item('a', { icon: 'add', checked: true }), deep));
    expect(a).toMatchObject({ key: 'a', icon: 'add', checked: undefined });
    expect(b).toEqual({ key: 'b', label: 'b', disabled: true, onSelect: expect.any(Function) });
    expect(rest).toEqual([LINE]);
  });
});
