/**
 * Simulates a computer that shares its screen in a LiveKit room, for the controls page and for tests. It
 * draws a small desktop that reacts to pointer, keys and clipboard.
 */

import { createStore } from 'zustand/vanilla';
import type { CreateLiveKitRoom, LiveKitRoomEvents, LiveKitTrack } from '@/platform/liveKit';
import { elapsedSince } from '@/utils/clock';

const SIZE = { width: 1280, height: 800 };
const HOST = 'host';
const STATUS_TOPIC = 'norvo.remote.status';
const CLIPBOARD_PART_CHARS = 2000;
const PICTURES_PER_SECOND = 30;
const MARK_MS = 700;
/**
 * The log of received frames holds at most this many, so a long session doesn't grow it without
 * end.
 */
const KEPT_FRAMES = 40;

const NOTE = { x: 90, y: 110, width: 620, height: 420 };
const LIST = { x: 790, y: 110, width: 400, height: 560 };
const NOTE_LINE_CHARS = 52;
const LIST_ROW = 40;
const WHEEL_STEP_PX = 24;

/** The fields of a frame on the wire that the drawn desktop understands. */
type Frame = {
  type: string;
  /**
   * Both coordinates are fractions of the screen and are multiplied by `SIZE`, so 0.5 across is
   * pixel 640 of 1280.
   */
  xNorm?: number;
  yNorm?: number;
  dy?: number;
  keys?: string[];
  text?: string;
  seq?: number;
  paste?: boolean;
  part?: number;
  parts?: number;
};

export function createPracticeScreens() {
  let latest: PracticeScreen | null = null;
  // Shared by all screens created here, so the frames of successive sessions follow one another in
  // one list.
  const received = createStore<readonly string[]>(() => []);
  const create: CreateLiveKitRoom = (events) => {
    // `slice(1 - 40)` keeps the last 39 frames, and the new one makes 40. The `true` replaces the
    // state; without it, zustand would merge the array into a plain object.
    const screen = new PracticeScreen(events, (frame) =>
      received.setState((frames) => [...frames.slice(1 - KEPT_FRAMES), frame], true),
    );
    latest = screen;
    return screen.room;
  };
  return {
    create,
    /** Returns the screen of the latest session. */
    latest: () => latest,
    /** The frames that the computers have received, without pings. */
    received,
  };
}

export class PracticeScreen {
  private readonly canvas = document.createElement('canvas');
  /**
   * In canvas pixels, not fractions. It starts in the middle and keeps its place between frames
   * that carry no coordinates.
   */
  private readonly pointer = { x: SIZE.width / 2, y: SIZE.height / 2, isDown: false };
  /**
   * What was last pressed and where, with the time, so that `drawPointer` can let it disappear
   * again.
   */
  private mark: { x: number; y: number; word: string; at: number } | null = null;
  private note = 'Type here, or paste something.';
  private isNoteFocused = false;
  private scrolled = 0;
  /**
   * The simulated clipboard, never that of the real device. `giveClipboard` and `takeClipboard`
   * overwrite it, and the paste chords read it.
   */
  private clipboard = '';
  private incoming: string[] = [];
  private drawing: ReturnType<typeof setInterval> | null = null;

  constructor(
    private readonly events: LiveKitRoomEvents,
    private readonly onFrame: (frame: string) => void,
  ) {
    // Gives the canvas the width and height in which all drawing and pointer positions are
    // calculated.
    Object.assign(this.canvas, SIZE);
  }

  readonly room = {
    connect: async () => {
      // The first picture is drawn before the stream is captured, so the canvas already has its
      // content and doesn't wait for the timer.
      this.draw();
      this.drawing = setInterval(() => this.draw(), 1000 / PICTURES_PER_SECOND);
      const track: LiveKitTrack = {
        kind: 'video',
        // The app learns the size from the picture itself.
        size: null,
        stream: this.canvas.captureStream(PICTURES_PER_SECOND),
        play: () => () => {},
      };
      // The timeout lets `connect` resolve first, so the track arrives as an event after the
      // connection, not in the middle of it.
      setTimeout(() => this.events.trackSubscribed?.(track, HOST));
    },
    disconnect: async () => this.stop(),
    setMicrophoneEnabled: async () => {},
    localAudioLevel: () => 0,
    remoteParticipants: () => [{ identity: HOST, audioLevel: 0 }],
    publishData: async (bytes: Uint8Array) => {
      const text = new TextDecoder().decode(bytes);
      const frame: Frame = JSON.parse(text);
      // The log gets the text as it was sent. Pings are left out, since they would push the
      // meaningful frames out of the 40 kept, but they are still answered below.
      if (frame.type !== 'ping') this.onFrame(text);
      this.obey(frame);
    },
  };

  /** The computer ends the session, for example because someone there takes back control. */
  leave(): void {
    // Drawing stops before the event goes out. A listener that then calls `disconnect` stops it a
    // second time, which does nothing, because clearing a cleared interval has no effect.
    this.stop();
    this.events.participantDisconnected?.(HOST);
  }

  /** The connection is lost and doesn't return. */
  drop(): void {
    this.stop();
    this.events.disconnected?.(undefined);
  }

  /**
   * Only the events are raised: drawing goes on and frames are still obeyed during the
   * interruption.
   */
  reconnecting(isUnderWay: boolean): void {
    if (isUnderWay) this.events.reconnecting?.();
    else this.events.reconnected?.();
  }

  private stop(): void {
    if (this.drawing) clearInterval(this.drawing);
  }

  private send(message: object): void {
    this.events.dataReceived?.(new TextEncoder().encode(JSON.stringify(message)), STATUS_TOPIC, HOST);
  }

  private obey(frame: Frame): void {
    const { type, seq = 0, keys = [], text = '', dy = 0 } = frame;
    // The position is applied before the action, so that a click lands where its own frame says.
    // Comparing with undefined lets 0, the left or top edge, count as a position.
    if (frame.xNorm !== undefined && frame.yNorm !== undefined) {
      this.pointer.x = frame.xNorm * SIZE.width;
      this.pointer.y = frame.yNorm * SIZE.height;
    }
    if (type === 'ping') this.send({ type: 'pong', seq });
    else if (type === 'scroll') this.scrolled = Math.max(0, this.scrolled + dy * WHEEL_STEP_PX);
    else if (type === 'text') this.type(text);
    else if (type === 'key') this.pressKeys(keys);
    else if (type === 'clipboard_get') this.giveClipboard(seq);
    else if (type === 'clipboard_set') this.takeClipboard(frame);
    else if (type !== 'move') this.press(type.replace(/^mouse_/, ''));
  }

  private press(word: string): void {
    const { x, y } = this.pointer;
    this.pointer.isDown = word === 'down';
    this.mark = { x, y, word, at: Date.now() };
    const isInNote =
      x > NOTE.x && x < NOTE.x + NOTE.width && y > NOTE.y && y < NOTE.y + NOTE.height && word !== 'up';
    // A focus message is sent only when the focus changes, so a second click in the note sends
    // nothing.
    if (isInNote === this.isNoteFocused) return;
    this.isNoteFocused = isInNote;
    this.send({ type: 'focus', editable: isInNote });
  }

  private type(text: string): void {
    if (this.isNoteFocused) this.note += text;
  }

  /**
   * The keys are joined in the order they arrive, so `ctrl` and `v` match but `v` and `ctrl`
   * don't. Chords without an effect here still show their mark.
   */
  private pressKeys(keys: readonly string[]): void {
    const chord = keys.join('+');
    if (chord === 'backspace') this.note = this.isNoteFocused ? this.note.slice(0, -1) : this.note;
    else if (chord === 'enter') this.type('\n');
    else if (chord === 'space') this.type(' ');
    else if (chord === 'ctrl+v' || chord === 'cmd+v') this.type(this.clipboard);
    // The spread copies the coordinates, so the label stays where the chord was pressed while the
    // pointer moves on.
    this.mark = { ...this.pointer, word: chord, at: Date.now() };
  }

  private giveClipboard(seq: number): void {
    // The whole note counts as selected.
    this.clipboard = this.note;
    // At least one part, so that an empty note is answered too. A note of 4500 characters gives
    // three parts of 2000, 2000 and 500, all with the `seq` of the request.
    const parts = Math.max(1, Math.ceil(this.clipboard.length / CLIPBOARD_PART_CHARS));
    for (let part = 0; part < parts; part++) {
      const text = this.clipboard.slice(part * CLIPBOARD_PART_CHARS, (part + 1) * CLIPBOARD_PART_CHARS);
      this.send({ type: 'clipboard', text, seq, part, parts, truncated: false });
    }
  }

  private takeClipboard({ text = '', part = 0, parts = 1, paste }: Frame): void {
    // Part 0 drops whatever an unfinished transfer has left. Parts are joined in the order of
    // arrival, so they must be sent in order.
    if (part === 0) this.incoming = [];
    this.incoming.push(text);
    // The clipboard keeps its old content until the last part is in. A frame without `parts` is
    // complete by itself.
    if (this.incoming.length < parts) return;
    this.clipboard = this.incoming.join('');
    // Goes through `type`, so the text reaches the note only while the note has the focus.
    if (paste) this.type(this.clipboard);
  }

  /**
   * Repaints everything from back to front, so nothing of the previous picture remains and the
   * pointer lies on top.
   */
  private draw(): void {
    const context = this.canvas.getContext('2d');
    if (!context) return;
    const sky = context.createLinearGradient(0, 0, SIZE.width, SIZE.height);
    sky.addColorStop(0, '#28518c');
    sky.addColorStop(1, '#7a4f8f');
    context.fillStyle = sky;
    context.fillRect(0, 0, SIZE.width, SIZE.height);
    context.textBaseline = 'top';
    context.font = '20px sans-serif';

    context.fillStyle = 'rgba(0,0,0,0.35)';
    context.fillRect(0, 0, SIZE.width, 36);
    context.fillStyle = '#ffffff';
    context.fillText('Practice computer', 16, 8);
    context.fillText(new Date().toLocaleTimeString(), SIZE.width - 130, 8);

    this.drawWindow(context, NOTE, 'Note', this.isNoteFocused);
    this.noteLines().forEach((line, row) => {
      context.fillText(line, NOTE.x + 16, NOTE.y + 56 + row * 28);
    });

    this.drawWindow(context, LIST, 'List, to scroll', false);
    // The list moves by whole rows: 100 pixels scrolled give `first` = 2, so "Row 3" is at the
    // top. Twelve rows of 40 pixels fit below the title.
    const first = Math.floor(this.scrolled / LIST_ROW);
    for (let row = first; row < first + 12; row++) {
      context.fillText(`Row ${row + 1}`, LIST.x + 16, LIST.y + 60 + row * LIST_ROW - first * LIST_ROW);
    }
    this.drawPointer(context);
  }

  /**
   * Wraps each line into pieces of at most 52 characters, with `|` as the caret at the end of a
   * focused note. An empty line matches nothing, and the fallback keeps it as a blank row. Only
   * the last twelve rows are returned, so the end of a long note stays visible.
   */
  private noteLines(): string[] {
    const text = this.isNoteFocused ? `${this.note}|` : this.note;
    return text
      .split('\n')
      .flatMap((line) => line.match(new RegExp(`.{1,${NOTE_LINE_CHARS}}`, 'gu')) ?? [''])
      .slice(-12);
  }

  private drawWindow(context: CanvasRenderingContext2D, place: typeof NOTE, title: string, isFront: boolean) {
    const { x, y, width, height } = place;
    context.fillStyle = '#fafafa';
    context.fillRect(x, y, width, height);
    context.fillStyle = isFront ? '#3b82f6' : '#d4d4d8';
    context.fillRect(x, y, width, 40);
    context.fillStyle = isFront ? '#ffffff' : '#27272a';
    context.fillText(title, x + 16, y + 10);
    // Left set for the caller, which draws the window's content in this dark colour.
    context.fillStyle = '#27272a';
  }

  private drawPointer(context: CanvasRenderingContext2D): void {
    const { x, y, isDown } = this.pointer;
    if (this.mark && elapsedSince(this.mark.at) < MARK_MS) {
      context.strokeStyle = '#f59e0b';
      context.lineWidth = 4;
      context.beginPath();
      context.arc(this.mark.x, this.mark.y, 24, 0, 2 * Math.PI);
      context.stroke();
      context.fillStyle = '#111827';
      // The box grows with the label, at about 11 pixels a character: `ctrl+v` gets 6 × 11 + 16 =
      // 82.
      context.fillRect(this.mark.x + 28, this.mark.y - 16, this.mark.word.length * 11 + 16, 32);
      context.fillStyle = '#ffffff';
      context.fillText(this.mark.word, this.mark.x + 36, this.mark.y - 8);
    }
    context.fillStyle = isDown ? '#f59e0b' : '#000000';
    context.strokeStyle = '#ffffff';
    context.lineWidth = 2;
    context.beginPath();
    context.moveTo(x, y);
    context.lineTo(x, y + 24);
    context.lineTo(x + 7, y + 18);
    context.lineTo(x + 17, y + 17);
    context.closePath();
    context.fill();
    context.stroke();
  }
}
