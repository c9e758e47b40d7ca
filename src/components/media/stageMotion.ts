/**
 * The rules for zooming and moving a picture on its stage, and for turning the page after a drag. Points and offsets
 * are relative to the centre of the stage, and speeds are in points a second. These functions also run on the animation
 * thread.
 */
import type { GalleryStep } from './galleryModel';

export type Point = { x: number; y: number };
export type Size = { width: number; height: number };

/** `scale` is relative to the fitted size. `x` and `y` are the offset of the picture's centre. */
export type StageView = Point & { scale: number };

export const AT_FIT: StageView = { scale: 1, x: 0, y: 0 };

/** The scale after a double tap or double click. */
const TAP_SCALE = 3;
const MAX_SCALE = 16;
/** A small icon would otherwise fill the screen with a blur. */
const MAX_ENLARGEMENT = 8;
/** After a pinch that ends below this scale, the whole picture is shown again. */
const NEARLY_FIT = 1.05;
/** A released picture continues by the distance that it would have moved in this time. */
const GLIDE_S = 0.12;
const FLICK = { speed: 400, distance: 16 };
/** The share of the page that a slow drag must cover to turn the page. */
const TURN_RATIO = 0.3;
/** The share of a movement by which the page or picture follows beyond its end. */
const RESISTANCE = 1 / 3;

/** The size of the picture when it fills the box. While the picture's size is unknown, this is the box itself. */
export function fittedSize(picture: Size | null, box: Size): Size {
  if (!picture?.width || !picture.height) return box;
  const scale = Math.min(box.width / picture.width, box.height / picture.height, MAX_ENLARGEMENT);
  return { width: picture.width * scale, height: picture.height * scale };
}

/** Scales around a point, which stays in place. */
export function zoomedAt(view: StageView, point: Point, scale: number): StageView {
  'worklet';
  const ratio = scale / view.scale;
  return { scale, x: point.x - (point.x - view.x) * ratio, y: point.y - (point.y - view.y) * ratio };
}

/** The nearest view without empty space that the picture could cover. */
export function boundedView(view: StageView, fitted: Size, stage: Size): StageView {
  'worklet';
  // Zooming in and out again by the same steps leaves a rounding error.
  const scale = view.scale < 1.001 ? 1 : Math.min(MAX_SCALE, view.scale);
  const { x, y } = zoomedAt(view, { x: 0, y: 0 }, scale);
  const room = {
    x: Math.max(0, (fitted.width * scale - stage.width) / 2),
    y: Math.max(0, (fitted.height * scale - stage.height) / 2),
  };
  return {
    scale,
    x: Math.max(-room.x, Math.min(room.x, x)),
    y: Math.max(-room.y, Math.min(room.y, y)),
  };
}

/**
 * Zooms in on the point, or shows the whole picture again. A tall picture gets the width of the stage, so that it can
 * be read.
 */
export function tappedView(view: StageView, point: Point, fitted: Size, stage: Size): StageView {
  'worklet';
  if (view.scale > 1) return { scale: 1, x: 0, y: 0 };
  const covering = Math.max(stage.width / fitted.width, stage.height / fitted.height);
  const scale = Math.max(TAP_SCALE, Math.min(MAX_SCALE, covering));
  return boundedView(zoomedAt(view, point, scale), fitted, stage);
}

/** The final position of a released picture. */
export function releasedView(view: StageView, speed: Point, fitted: Size, stage: Size): StageView {
  'worklet';
  if (view.scale < NEARLY_FIT) return { scale: 1, x: 0, y: 0 };
  const glided = { scale: view.scale, x: view.x + speed.x * GLIDE_S, y: view.y + speed.y * GLIDE_S };
  return boundedView(glided, fitted, stage);
}

/** A pinch can go slightly beyond both limits, with increasing resistance. */
export function pinchedScale(scale: number): number {
  'worklet';
  if (scale < 1) return 1 - (1 - scale) * RESISTANCE;
  return scale > MAX_SCALE ? MAX_SCALE + (scale - MAX_SCALE) * RESISTANCE : scale;
}

export function isInPicture(point: Point, fitted: Size): boolean {
  'worklet';
  return Math.abs(point.x) <= fitted.width / 2 && Math.abs(point.y) <= fitted.height / 2;
}

/** The distance by which the page follows a finger that has moved by `dx`. */
export function draggedPage(
  dx: number,
  { canPrev, canNext }: { canPrev: boolean; canNext: boolean },
): number {
  'worklet';
  return (dx > 0 ? canPrev : canNext) ? dx : dx * RESISTANCE;
}

export function turnedPage(
  { dx, speed, width }: { dx: number; speed: number; width: number },
  { canPrev, canNext }: { canPrev: boolean; canNext: boolean },
): GalleryStep | 0 {
  'worklet';
  const isFlick = Math.abs(speed) >= FLICK.speed && Math.abs(dx) >= FLICK.distance && speed * dx > 0;
  if (!isFlick && Math.abs(dx) < width * TURN_RATIO) return 0;
  if (dx > 0) return canPrev ? -1 : 0;
  return canNext ? 1 : 0;
}
