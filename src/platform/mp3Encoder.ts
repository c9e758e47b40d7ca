/** Encodes sound as MP3. The library is of some size: only modules that load on first use may import this one. */
import { Mp3Encoder as Encoder } from '@breezystack/lamejs';

export type Mp3Encoder = {
  /** Returns the part of the file that is finished now, which may be empty. */
  encode(samples: Int16Array): Uint8Array;
  /** The end of the file. */
  flush(): Uint8Array;
};

const KBIT_PER_SECOND = 32;

/** For one channel of speech. */
export function createMp3Encoder(sampleRate: number): Mp3Encoder {
  const encoder = new Encoder(1, sampleRate, KBIT_PER_SECOND);
  return {
    encode: (samples) => encoder.encodeBuffer(samples),
    flush: () => encoder.flush(),
  };
}
