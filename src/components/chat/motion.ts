/** The chat's small animations, which `MotionView` plays. */

export type Look = { opacity: number; scale?: number };

export type Motion = {
  from: Look;
  to: Look;
  durationMs: number;
  delayMs?: number;
  /** Plays back and forth for as long as the view is shown. */
  repeats?: boolean;
};
