import { expect, test } from 'vitest';
import { letterboxRect } from '@/utils/letterbox';
import type { RemoteControlFrame } from './remoteFrames';
import {
  type GestureStep,
  initialGesture,
  pointerCancel,
  pointerDown,
  pointerMove,
  pointerUp,
  wheel,
} from './remoteGestures';
import {
  clampViewport,
  contentNorm,
  IDENTITY_VIEWPORT,
  type Point,
  pinchViewport,
  toNorm,
} from './remoteViewport';
import { type InputMode, initialTouchRoute, routeTouches, type TouchRoute } from './touchRoute';

const SURFACE = { width: 400, height: 800 };
const PICTURE = { width: 1920, height: 1080 };
const at = (x: number, y: number): Point => ({ x, y });

test('the whole picture is centred, and touches beside it have no position in it', () => {
  expect(letterboxRect(SURFACE, PICTURE)).toEqual({ x: 0, y: 287.5, width: 400, height: 225 });
  expect(toNorm(at(200, 400), SURFACE, PICTURE)).toEqual({ xNorm: 0.5, yNorm: 0.5 });
  expect(toNorm(at(200, 100), SURFACE, PICTURE)).toBeNull();
  expect(contentNorm(at(0, 400), SURFACE, PICTURE, { scale: 2, tx: -200, ty: -400 })).toEqual({
    xNorm: 0.25,
    yNorm: 0.5,
  });
});

test('zooming keeps the surface covered, and the point between the fingers in place', () => {
  expect(clampViewport({ scale: 2, tx: 50, ty: -1000 }, SURFACE)).toEqual({ scale: 2, tx: 0, ty: -800 });
  expect([7, 0.5, Number.NaN].map((scale) => clampViewport({ scale, tx: 0, ty: 0 }, SURFACE).scale)).toEqual([
    5, 1, 1,
  ]);
  const spread = (from: number, to: number) => [at(from, 400), at(to, 400)] as const;
  expect(pinchViewport(IDENTITY_VIEWPORT, SURFACE, spread(100, 300), spread(50, 350))).toEqual({
    scale: 1.5,
    tx: -100,
    ty: -200,
  });
  expect(pinchViewport(IDENTITY_VIEWPORT, SURFACE, spread(100, 101), spread(50, 350)).scale).toBe(1);
});

test.each<[InputMode, string[]]>([
  ['direct', ['feed', 'feed', 'start-pinch', 'pinch', 'ignore', 'end-pinch']],
  ['trackpad', ['feed', 'feed', 'feed', 'feed', 'feed', 'feed']],
])('two fingers that move together, in %s mode: %j', (mode, expected) => {
  let route: TouchRoute = initialTouchRoute();
  const actions = [
    [at(0, 0)],
    [at(0, 0), at(100, 0)],
    [at(0, 30), at(100, 30)],
    [at(0, 40), at(100, 40)],
    [at(0, 40)],
    [],
  ].map((touches) => {
    const next = routeTouches(route, mode, touches);
    route = next.route;
    return next.action;
  });
  expect(actions).toEqual(expected);
  expect(route).toEqual(initialTouchRoute());
});

/** Simulates a gesture. Each step has an event, its position, its time and the number of fingers. */
function play(
  mode: InputMode,
  steps: readonly (readonly [
    kind: 'down' | 'move' | 'up' | 'cancel',
    x: number,
    y: number,
    now: number,
    fingers?: number,
  ])[],
) {
  let state = initialGesture(mode);
  const sent: RemoteControlFrame[] = [];
  for (const [kind, x, y, now, fingers] of steps) {
    const sample = {
      point: at(x, y),
      norm: toNorm(at(x, y), SURFACE, PICTURE),
      surfaceWidth: SURFACE.width,
      surfaceHeight: SURFACE.height,
      fingers,
      now,
    };
    const step: GestureStep =
      kind === 'cancel'
        ? pointerCancel(state)
        : { down: pointerDown, move: pointerMove, up: pointerUp }[kind](state, sample);
    state = step.state;
    sent.push(...step.frames);
  }
  return { cursor: state.cursor, types: sent.map(({ type }) => type).join(' '), sent };
}

const tap = (now: number) =>
  [
    ['down', 200, 400, now],
    ['up', 200, 400, now + 50],
  ] as const;

test.each<[string, InputMode, Parameters<typeof play>[1], string]>([
  ['three quick taps', 'direct', [...tap(0), ...tap(100), ...tap(200)], 'click double_click click'],
  ['two slow taps', 'direct', [...tap(0), ...tap(400)], 'click click'],
  [
    'a long press',
    'direct',
    [
      ['down', 200, 400, 0],
      ['up', 200, 400, 550],
    ],
    'right_click',
  ],
  [
    'a press beside the picture',
    'direct',
    [
      ['down', 200, 100, 0],
      ['up', 200, 400, 50],
    ],
    '',
  ],
  [
    'a drag that ends beside the picture',
    'direct',
    [
      ['down', 200, 400, 0],
      ['move', 220, 400, 10],
      ['move', 230, 400, 20],
      ['up', 200, 100, 60],
    ],
    'mouse_down move move mouse_up',
  ],
  [
    'a drag that is taken away',
    'direct',
    [
      ['down', 200, 400, 0],
      ['move', 220, 400, 10],
      ['cancel', 0, 0, 20],
    ],
    'mouse_down move mouse_up',
  ],
  [
    'two fingers that begin to zoom',
    'direct',
    [
      ['down', 200, 400, 0],
      ['move', 185, 400, 10, 2],
      ['cancel', 0, 0, 20],
    ],
    '',
  ],
  [
    'a tap, then a drag',
    'trackpad',
    [...tap(0), ['down', 200, 400, 300], ['move', 220, 400, 310], ['up', 220, 400, 400]],
    'click mouse_down move move mouse_up',
  ],
  [
    'a tap of two fingers',
    'trackpad',
    [
      ['down', 9, 9, 0],
      ['move', 9, 9, 1, 2],
      ['up', 9, 9, 50],
    ],
    'right_click',
  ],
])('%s, in %s mode', (_name, mode, steps, types) => {
  expect(play(mode, steps).types).toBe(types);
});

test('on the trackpad, one finger moves the pointer and two scroll', () => {
  const moved = play('trackpad', [
    ['down', 100, 100, 0],
    ['move', 200, 100, 10],
    ['up', 200, 100, 50],
  ]);
  expect([moved.types, moved.cursor]).toEqual(['move', { xNorm: 0.9, yNorm: 0.5 }]);
  expect(
    play('trackpad', [
      ['down', 0, 0, 0],
      ['move', 400, 0, 10],
    ]).cursor.xNorm,
  ).toBe(1);

  const scrolled = play('trackpad', [
    ['down', 100, 100, 0, 2],
    ['move', 100, 50, 10, 2],
    ['move', 100, 28, 20, 2],
  ]);
  expect(scrolled.sent).toMatchObject([
    { type: 'scroll', dx: 0, dy: 2 },
    { type: 'scroll', dx: 0, dy: 1 },
  ]);
});

test('a drag sends at most one move in 33 ms', () => {
  const samples = Array.from({ length: 1000 }, (_, now) => ['move', 100 + now / 10, 400, now] as const);
  const moves = play('direct', [['down', 90, 400, 0], ...samples]).sent.filter(({ type }) => type === 'move');
  expect(moves.length).toBeGreaterThan(25);
  expect(moves.length).toBeLessThanOrEqual(31);
});

test('every turn of the wheel scrolls', () => {
  const norm = { xNorm: 0.5, yNorm: 0.5 };
  expect([...wheel(norm, 10, 0), ...wheel(norm, 0, -100)]).toMatchObject([
    { dx: 1, dy: 0 },
    { dx: 0, dy: -4 },
  ]);
  expect([...wheel(null, 10, 0), ...wheel(norm, 0, 0)]).toEqual([]);
});
