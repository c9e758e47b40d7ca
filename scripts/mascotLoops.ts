/** The mascot's animations. Each loop ends as it began, and rests where possible, since a still image costs nothing. */
import type { MascotPose } from './mascotDrawing';

/** The duration of a moving frame. Shorter frames would make the files too large. */
const FRAME_MS = 60;

export type MascotFrame = { pose: MascotPose; ms: number };

export const AT_REST: MascotPose = {
  petals: [
    { lean: 31, length: 22 },
    { lean: 0, length: 22.5 },
    { lean: 31, length: 22 },
  ],
  lean: 0,
  stretch: 1,
  gaze: { x: 0, y: 0 },
  eyes: 1,
  mouth: 'smile',
};

/** The pose of listening: the petals open, and it looks up. */
const EXPECTANT: MascotPose = {
  petals: [
    { lean: 42, length: 24 },
    { lean: 0, length: 25 },
    { lean: 42, length: 24 },
  ],
  lean: 0,
  stretch: 1.02,
  gaze: { x: 0, y: -0.9 },
  eyes: 1.12,
  mouth: 'open',
};

const wave = (way: number) => Math.sin(way * 2 * Math.PI);

/** A wave runs through the petals from left to right. */
function swayed(pose: MascotPose, degrees: number, way: number): MascotPose {
  const [left, middle, right] = pose.petals;
  return {
    ...pose,
    // The outer petals lean outwards, so that one bends right by leaning less, the other by leaning more.
    petals: [
      { ...left, lean: left.lean - degrees * wave(way) },
      { ...middle, lean: middle.lean + degrees * wave(way - 0.12) },
      { ...right, lean: right.lean + degrees * wave(way - 0.24) },
    ],
  };
}

function blink(pose: MascotPose): MascotFrame[] {
  return [
    { pose: { ...pose, eyes: 0.5 }, ms: 50 },
    { pose: { ...pose, eyes: 0 }, ms: 110 },
    { pose: { ...pose, eyes: 0.6 }, ms: 50 },
  ];
}

/** Swings to both sides and then rests. */
function breeze(pose: MascotPose, degrees: number, frames: number): MascotFrame[] {
  return Array.from({ length: frames }, (_, index) => {
    const way = (index + 1) / (frames + 1);
    return { pose: swayed(pose, degrees * Math.sin(way * Math.PI), way), ms: FRAME_MS };
  });
}

const WORKING_FRAMES = 24;

export const MASCOT_LOOPS: Record<'idle' | 'working' | 'waiting', readonly MascotFrame[]> = {
  idle: [
    { pose: AT_REST, ms: 1900 },
    ...blink(AT_REST),
    { pose: AT_REST, ms: 1300 },
    ...breeze(AT_REST, 9, 16),
    { pose: AT_REST, ms: 700 },
  ],
  // It reads along a line, and rocks.
  working: Array.from({ length: WORKING_FRAMES }, (_, index) => {
    const way = index / WORKING_FRAMES;
    const pose = swayed(AT_REST, 13, way - 0.1);
    return {
      pose: { ...pose, lean: 3.2 * wave(way), gaze: { x: 0.95 * wave(way + 0.06), y: 0.8 }, eyes: 0.86 },
      ms: FRAME_MS,
    };
  }),
  waiting: [
    { pose: EXPECTANT, ms: 1100 },
    ...blink(EXPECTANT),
    { pose: EXPECTANT, ms: 500 },
    ...breeze(EXPECTANT, 12, 14),
  ],
};
