/**
 * The position of the computer's picture in its viewer. A point of the surface is where a finger touches. A point of
 * the content is the same place before zooming.
 */
import { letterboxRect, type Size } from '@/utils/letterbox';
import type { NormPoint } from './remoteFrames';

export type Point = { x: number; y: number };

/** The picture is drawn at (tx, ty), `scale` times as large as the surface. */
export type Viewport = { scale: number; tx: number; ty: number };

export const IDENTITY_VIEWPORT: Viewport = { scale: 1, tx: 0, ty: 0 };
const MAX_ZOOM = 5;
const ZOOMED_ABOVE = 1.001;
/** With a smaller distance between the fingers, the zoom can't be computed. */
const MIN_SPREAD_PX = 1;

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);
const fourPlaces = (value: number) => Math.round(value * 10_000) / 10_000;
const roundNorm = (xNorm: number, yNorm: number): NormPoint => ({
  xNorm: fourPlaces(xNorm),
  yNorm: fourPlaces(yNorm),
});

export const midpoint = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);

/** Null outside the picture. */
export function toNorm(point: Point, surface: Size, video: Size): NormPoint | null {
  const rect = letterboxRect(surface, video);
  if (!rect) return null;
  const x = (point.x - rect.x) / rect.width;
  const y = (point.y - rect.y) / rect.height;
  return x >= 0 && x <= 1 && y >= 0 && y <= 1 ? roundNorm(x, y) : null;
}

export function fromNorm({ xNorm, yNorm }: NormPoint, surface: Size, video: Size): Point | null {
  const rect = letterboxRect(surface, video);
  return rect && { x: rect.x + xNorm * rect.width, y: rect.y + yNorm * rect.height };
}

export function clampNorm({ xNorm, yNorm }: NormPoint): NormPoint {
  const within = (value: number) => (Number.isFinite(value) ? clamp(value, 0, 1) : 0.5);
  return roundNorm(within(xNorm), within(yNorm));
}

const toContent = ({ x, y }: Point, { scale, tx, ty }: Viewport): Point => ({
  x: (x - tx) / scale,
  y: (y - ty) / scale,
});

export const fromContent = ({ x, y }: Point, { scale, tx, ty }: Viewport): Point => ({
  x: x * scale + tx,
  y: y * scale + ty,
});

export function contentNorm(point: Point, surface: Size, video: Size, viewport: Viewport): NormPoint | null {
  return toNorm(toContent(point, viewport), surface, video);
}

/** Keeps the whole surface covered. */
export function clampViewport({ scale: wanted, tx, ty }: Viewport, surface: Size): Viewport {
  const scale = clamp(Number.isFinite(wanted) ? wanted : 1, 1, MAX_ZOOM);
  // Adding 0 turns -0 into 0.
  const shift = (value: number, length: number) =>
    clamp(Number.isFinite(value) ? value : 0, length * (1 - scale), 0) + 0;
  return { scale, tx: shift(tx, surface.width), ty: shift(ty, surface.height) };
}

export type TwoTouches = readonly [Point, Point];

/** Keeps the point between the fingers in place, so that they zoom and pan in one movement. */
export function pinchViewport(
  base: Viewport,
  surface: Size,
  start: TwoTouches,
  current: TwoTouches,
): Viewport {
  const spreadBefore = distance(...start);
  const spreadNow = distance(...current);
  const isMeasured = spreadBefore > MIN_SPREAD_PX && spreadNow > MIN_SPREAD_PX;
  const scale = clamp(base.scale * (isMeasured ? spreadNow / spreadBefore : 1), 1, MAX_ZOOM);
  const anchor = toContent(midpoint(...start), base);
  const center = midpoint(...current);
  return clampViewport({ scale, tx: center.x - anchor.x * scale, ty: center.y - anchor.y * scale }, surface);
}

export const isZoomed = ({ scale }: Viewport): boolean => scale > ZOOMED_ABOVE;
