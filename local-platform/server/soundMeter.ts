/** The platform's substitute for recognised speech: a text about the length and volume of the sound. */

const SILENCE_BELOW_DB = -60;

/** The text only grows, as that of a speech recogniser does. */
export class SoundMeter {
  private samples = 0;
  private squares = 0;

  constructor(private readonly sampleRate: number) {}

  get seconds(): number {
    return this.samples / this.sampleRate;
  }

  add(samples: Int16Array): void {
    this.samples += samples.length;
    for (const sample of samples) this.squares += (sample / 32_768) ** 2;
  }

  /** The text after each full second. Empty before the first. */
  textSoFar(): string {
    return this.seconds < 1 ? '' : soundText(countSeconds(this.seconds));
  }

  text(): string {
    const decibels = Math.round(10 * Math.log10(this.squares / Math.max(1, this.samples)));
    const loudness = decibels < SILENCE_BELOW_DB ? 'silent' : `${decibels} dB`.replace('-', '−');
    return `${wholeText(this.seconds)}, ${loudness}`;
  }
}

/** Describes the only type of MP3 file that the app sends: one channel, with up to 24,000 samples a second. */
export function mp3Text(file: Uint8Array): string | null {
  let seconds = 0;
  let at = 0;
  while (at + 4 <= file.length) {
    const frame = readFrame(file.subarray(at, at + 4));
    if (!frame) return null;
    seconds += frame.seconds;
    at += frame.bytes;
  }
  return wholeText(seconds);
}

export function wavText(file: Buffer): string | null {
  if (file.toString('latin1', 0, 4) !== 'RIFF' || file.length < 44) return null;
  const meter = new SoundMeter(file.readUInt32LE(24));
  meter.add(readSamples(file.subarray(44)));
  return meter.text();
}

/** Copies the samples, which may begin at any byte. */
export function readSamples(bytes: Uint8Array): Int16Array {
  return new Int16Array(new Uint8Array(bytes.subarray(0, bytes.length - (bytes.length % 2))).buffer);
}

function soundText(measures: string[]): string {
  return `This server hears sound, but no words: ${measures.join(', ')}`;
}

function countSeconds(seconds: number): string[] {
  return Array.from({ length: Math.floor(seconds) }, (_, at) => `${at + 1} s`);
}

function wholeText(seconds: number): string {
  return soundText([...countSeconds(seconds), `${seconds.toFixed(1)} s in all`]);
}

const KBITS = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160];
const SAMPLE_RATES = [22_050, 24_000, 16_000];
const FRAME_SAMPLES = 576;

function readFrame([sync = 0, kind = 0, rates = 0]: Uint8Array): { bytes: number; seconds: number } | null {
  const kbits = KBITS[rates >> 4];
  const sampleRate = SAMPLE_RATES[(rates >> 2) & 3];
  if (sync !== 0xff || (kind & 0xfe) !== 0xf2 || !kbits || !sampleRate) return null;
  const bytes = Math.floor((FRAME_SAMPLES / 8) * ((kbits * 1000) / sampleRate)) + ((rates >> 1) & 1);
  return { bytes, seconds: FRAME_SAMPLES / sampleRate };
}
