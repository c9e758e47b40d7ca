/** MP3 for uploads: an eighth of the size of the sound itself. Where encoding fails, the sound is uploaded as WAV. */
import { isAppActive } from '@/platform/appState';
import type { Mp3Encoder } from '@/platform/mp3Encoder';
import { errorText } from '@/utils/errorText';
import { joinBytes } from '@/utils/joinBytes';
import { pause } from '@/utils/pause';

/** How many samples are encoded at once. */
const RUN_SAMPLES = 23_040;
/** Encoding shares the thread with the interface, to which it yields this often. */
const BREATH_EVERY_MS = 12;
/**
 * Phones interpret the encoder's code, which can take as long as a whole stop may. A clip that would take longer than
 * this is uploaded as WAV.
 */
const ENCODE_MAX_MS = 6000;
/** How long the encoder works before its speed is judged. */
const TRIAL_MS = 1000;

const loadEncoder = async (sampleRate: number): Promise<Mp3Encoder> =>
  (await import('@/platform/mp3Encoder')).createMp3Encoder(sampleRate);

/** Encodes one clip. The work begins with `finish`, so a clip that goes up in another way costs nothing. */
export class StreamingMp3Encoder {
  private blocks: Int16Array[] = [];
  private result: Promise<Uint8Array<ArrayBuffer> | null> | null = null;
  private failure: Error | null = null;

  constructor(
    private readonly sampleRate: number,
    private readonly createEncoder = loadEncoder,
  ) {}

  get broken(): boolean {
    return this.failure !== null;
  }

  get error(): Error | null {
    return this.failure;
  }

  /** Keeps the block itself, which must not change any more. */
  append(block: Int16Array): void {
    if (!this.result && block.length > 0) this.blocks.push(block);
  }

  /** Resolves to the whole file, or to null when it can't be encoded. May be called again. */
  finish(): Promise<Uint8Array<ArrayBuffer> | null> {
    this.result ??= this.encode().catch((error: unknown) => {
      this.failure = error instanceof Error ? error : new Error(errorText(error));
      return null;
    });
    return this.result;
  }

  private async encode(): Promise<Uint8Array<ArrayBuffer>> {
    const { blocks } = this;
    this.blocks = [];
    const encoder = await this.createEncoder(this.sampleRate);
    const parts: Uint8Array[] = [];
    const length = blocks.reduce((sum, block) => sum + block.length, 0);
    let encoded = 0;
    const startedAt = performance.now();
    let breathAt = startedAt + BREATH_EVERY_MS;
    for (const run of runsOf(blocks)) {
      parts.push(encoder.encode(run).slice());
      encoded += run.length;
      const tookMs = performance.now() - startedAt;
      if (tookMs > TRIAL_MS && (tookMs * length) / encoded > ENCODE_MAX_MS) {
        throw new Error('Encoding takes too long on this device');
      }
      // Browsers keep the timers of a hidden page waiting for a second.
      if (performance.now() < breathAt || !isAppActive()) continue;
      await pause(0);
      breathAt = performance.now() + BREATH_EVERY_MS;
    }
    parts.push(encoder.flush());
    return joinBytes(parts);
  }
}

/** Fails when the clip can't be encoded. */
export async function encodeMp3FromPcmChunks(
  chunks: readonly Int16Array[],
  sampleRate: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const encoder = new StreamingMp3Encoder(sampleRate);
  for (const chunk of chunks) encoder.append(chunk);
  const file = await encoder.finish();
  if (!file) throw encoder.error ?? new Error('The sound can not be encoded');
  return file;
}

function* runsOf(blocks: readonly Int16Array[]): Generator<Int16Array> {
  for (const block of blocks) {
    for (let at = 0; at < block.length; at += RUN_SAMPLES) yield block.subarray(at, at + RUN_SAMPLES);
  }
}
