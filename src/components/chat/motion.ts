/** The small movements of the chat, as `MotionView` plays them. */

export type Look = { opacity: number; scale?: number };

export type Motion = {
  from: Look;
  to: Look;
  durationMs: number;
  delayMs?: number;
  /** Back and forth, for as long as the view is shown. */
  repeats?: boolean;
};
