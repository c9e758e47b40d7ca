/**
 * The commands to the controlled computer: a small JSON message for each action of the pointer, the keys and the
 * clipboard.
 */
import { keyAllowed } from './remoteKeys';

/**
 * Marks packets that go to the computer. Its own messages come back under a different topic.
 */
export const CONTROL_TOPIC = 'norvo.remote.control';

/** Lengths are in characters, and an emoji counts as one. */
const MAX_TEXT_CHARS = 512;
/**
 * Applies in either direction on both axes. `wheelSteps` limits to it, and `validateFrame` checks
 * it again for frames that were built elsewhere.
 */
const MAX_SCROLL_STEPS = 50;
/**
 * Belongs together with the next two limits: 65,536 characters in chunks of 2048 make exactly 32
 * parts. Raising this one alone would yield parts that `validateFrame` refuses.
 */
const MAX_CLIPBOARD_CHARS = 65_536;
const MAX_CLIPBOARD_CHUNK_CHARS = 2048;
export const MAX_CLIPBOARD_PARTS = 32;

/** A point in the computer's picture, from 0 at its left and top to 1. */
export type NormPoint = { xNorm: number; yNorm: number };

type Button = 'left' | 'right' | 'middle';

/**
 * These objects are turned into JSON as they are, so each field name and type string is part of
 * the protocol with the computer. Renaming one changes the message.
 */
export type RemoteControlFrame =
  | ({ type: 'move' | 'double_click' | 'right_click' } & NormPoint)
  | ({ type: 'click' | 'mouse_down' | 'mouse_up'; button: Button } & NormPoint)
  | { type: 'drag'; fromXNorm: number; fromYNorm: number; toXNorm: number; toYNorm: number }
  /** In steps of a mouse wheel. Positive values scroll down and right. */
  | ({ type: 'scroll'; dx: number; dy: number } & NormPoint)
  | { type: 'key'; keys: string[] }
  | { type: 'text'; text: string }
  | { type: 'clipboard_get'; copyFirst: boolean; seq: number }
  | { type: 'clipboard_set'; text: string; paste: boolean; id: number; part: number; parts: number }
  | { type: 'ping'; seq: number };

/** Adding 0 turns -0 into 0. */
const wheelSteps = (steps: number) =>
  Math.max(-MAX_SCROLL_STEPS, Math.min(MAX_SCROLL_STEPS, Math.round(steps))) + 0;

/**
 * Builders for the frames. They copy the named fields one by one, so other properties of a point
 * don't get into the message. Except for the scroll steps they take values as they come, and
 * `validateFrame` decides whether a frame may be sent.
 */
export const frames = {
  move: ({ xNorm, yNorm }: NormPoint): RemoteControlFrame => ({ type: 'move', xNorm, yNorm }),
  click: ({ xNorm, yNorm }: NormPoint, button: Button = 'left'): RemoteControlFrame => ({
    type: 'click',
    xNorm,
    yNorm,
    button,
  }),
  doubleClick: ({ xNorm, yNorm }: NormPoint): RemoteControlFrame => ({ type: 'double_click', xNorm, yNorm }),
  rightClick: ({ xNorm, yNorm }: NormPoint): RemoteControlFrame => ({ type: 'right_click', xNorm, yNorm }),
  // Holds the button until an `up` frame follows, so the two must come in pairs.
  down: ({ xNorm, yNorm }: NormPoint, button: Button = 'left'): RemoteControlFrame => ({
    type: 'mouse_down',
    xNorm,
    yNorm,
    button,
  }),
  up: ({ xNorm, yNorm }: NormPoint, button: Button = 'left'): RemoteControlFrame => ({
    type: 'mouse_up',
    xNorm,
    yNorm,
    button,
  }),
  // The whole gesture in one frame, without a separate press and release.
  drag: (from: NormPoint, to: NormPoint): RemoteControlFrame => ({
    type: 'drag',
    fromXNorm: from.xNorm,
    fromYNorm: from.yNorm,
    toXNorm: to.xNorm,
    toYNorm: to.yNorm,
  }),
  // Whole steps only: 120.4 becomes 50, and -0.4 is rounded to -0 and then becomes 0.
  scroll: ({ xNorm, yNorm }: NormPoint, dx: number, dy: number): RemoteControlFrame => ({
    type: 'scroll',
    xNorm,
    yNorm,
    dx: wheelSteps(dx),
    dy: wheelSteps(dy),
  }),
  // Copies the list, so a caller may change its own array while the frame waits to be sent.
  key: (keys: readonly string[]): RemoteControlFrame => ({ type: 'key', keys: [...keys] }),
  text: (text: string): RemoteControlFrame => ({ type: 'text', text }),
  // The answer carries the same `seq`, which ties it to this request.
  clipboardGet: (copyFirst: boolean, seq: number): RemoteControlFrame => ({
    type: 'clipboard_get',
    copyFirst,
    seq,
  }),
  ping: (seq: number): RemoteControlFrame => ({ type: 'ping', seq }),
};

export function encodeFrame(frame: RemoteControlFrame): Uint8Array {
  return new TextEncoder().encode(JSON.stringify(frame));
}

/** Returns the reason why the frame can't be sent, or null. */
export function validateFrame(frame: RemoteControlFrame): string | null {
  // The default branch covers the types whose only numbers are one point. A new type without a
  // point needs a case of its own.
  switch (frame.type) {
    case 'drag':
      return inRange(frame.fromXNorm, frame.fromYNorm, frame.toXNorm, frame.toYNorm) ? null : 'out of range';
    case 'key':
      if (frame.keys.length === 0) return 'empty chord';
      // One key that isn't allowed rejects the whole chord.
      return frame.keys.every(keyAllowed) ? null : 'key not allowed';
    case 'text':
      // Spreading counts code points, so "😀" is 1 here although its `length` is 2. Empty text is
      // refused.
      return frame.text && [...frame.text].length <= MAX_TEXT_CHARS ? null : 'bad text';
    case 'ping':
    case 'clipboard_get':
      return null;
    case 'clipboard_set': {
      const { text, part, parts } = frame;
      if (!Number.isInteger(parts) || parts < 1 || parts > MAX_CLIPBOARD_PARTS) return 'bad parts';
      // Parts are numbered from 0, so the last of 32 is 31.
      if (!Number.isInteger(part) || part < 0 || part >= parts) return 'bad part';
      // An empty chunk is valid, unlike an empty text frame, because an empty clipboard is sent as
      // one empty part.
      return [...text].length <= MAX_CLIPBOARD_CHUNK_CHARS ? null : 'clipboard chunk too long';
    }
    case 'scroll':
      // Written as a negated "within the limit", so that NaN, for which each comparison is false,
      // is refused too.
      if (!(Math.abs(frame.dx) <= MAX_SCROLL_STEPS && Math.abs(frame.dy) <= MAX_SCROLL_STEPS)) {
        return 'scroll too large';
      }
      return inRange(frame.xNorm, frame.yNorm) ? null : 'out of range';
    default:
      return inRange(frame.xNorm, frame.yNorm) ? null : 'out of range';
  }
}

/**
 * Both edges belong to the picture. NaN fails the comparison and counts as out of range.
 */
const inRange = (...places: number[]) => places.every((place) => place >= 0 && place <= 1);

/**
 * Splits long text into frames to be sent in order: 1100 characters give 512, 512 and 76. Empty
 * text gives no frame. `map` also passes an index, which `frames.text` ignores as long as it takes
 * a single parameter.
 */
export function textFrames(text: string): RemoteControlFrame[] {
  return runsOf([...text], MAX_TEXT_CHARS).map(frames.text);
}

/** Null when the text is too long. */
export function clipboardSetFrames(text: string, paste: boolean, id: number): RemoteControlFrame[] | null {
  // Split by code points, so that the cut between two chunks can't fall inside a surrogate pair.
  const characters = [...text];
  if (characters.length > MAX_CLIPBOARD_CHARS) return null;
  // `runsOf` returns nothing for empty text, and then no frame would be sent. One empty run keeps
  // the request alive, as part 0 of 1.
  const runs = text ? runsOf(characters, MAX_CLIPBOARD_CHUNK_CHARS) : [''];
  return runs.map((run, part) => ({
    type: 'clipboard_set',
    text: run,
    paste,
    id,
    part,
    parts: runs.length,
  }));
}

/**
 * The last run takes what is left: 3000 characters at a length of 2048 are rounded up to 2 runs,
 * and the second has 952.
 */
function runsOf(characters: readonly string[], length: number): string[] {
  return Array.from({ length: Math.ceil(characters.length / length) }, (_, index) =>
    characters.slice(index * length, (index + 1) * length).join(''),
  );
}
