/** Recorded speech: blocks of mono 16-bit samples. */

/** Samples per second of everything that dictation records. */
export const NLS_ASR_SAMPLE_RATE = 16_000;

/** Blocks never change once they are in a buffer, so they may be shared. */
export type PcmChunkBuffer = {
  chunks: Int16Array[];
  /** Samples of all chunks together. */
  sampleCount: number;
};

/** Scales the level of a recorded block to the range of the voice meter. */
const LEVEL_GAIN = 6;
const WAV_HEADER_BYTES = 44;

export function createPcmChunkBuffer(): PcmChunkBuffer {
  return { chunks: [], sampleCount: 0 };
}

/** Adds the first `count` samples as a new block. Returns its level from 0 to 1. */
export function appendFloat32PcmChunk(
  buffer: PcmChunkBuffer,
  samples: Float32Array,
  count = samples.length,
): number {
  if (count <= 0) return 0;
  const chunk = new Int16Array(count);
  let squares = 0;
  for (let at = 0; at < count; at += 1) {
    const sample = Math.max(-1, Math.min(1, samples[at] ?? 0));
    squares += sample * sample;
    chunk[at] = sample * (sample < 0 ? 32_768 : 32_767);
  }
  buffer.chunks.push(chunk);
  buffer.sampleCount += count;
  return Math.min(1, Math.sqrt(squares / count) * LEVEL_GAIN);
}

/** A WAV file of the first `sampleCount` samples. */
export function encodeWavFromPcmChunks(
  chunks: readonly Int16Array[],
  sampleCount: number,
  sampleRate = NLS_ASR_SAMPLE_RATE,
): Uint8Array<ArrayBuffer> {
  const dataBytes = sampleCount * 2;
  const file = new ArrayBuffer(WAV_HEADER_BYTES + dataBytes);
  const header = new DataView(file);
  const name = (offset: number, letters: string) => {
    for (const [at, letter] of [...letters].entries()) header.setUint8(offset + at, letter.charCodeAt(0));
  };
  name(0, 'RIFF');
  header.setUint32(4, 36 + dataBytes, true);
  name(8, 'WAVE');
  name(12, 'fmt ');
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, sampleRate, true);
  header.setUint32(28, sampleRate * 2, true);
  header.setUint16(32, 2, true);
  header.setUint16(34, 16, true);
  name(36, 'data');
  header.setUint32(40, dataBytes, true);

  // Every platform that the app runs on keeps numbers in WAV's byte order.
  const data = new Int16Array(file, WAV_HEADER_BYTES);
  let written = 0;
  for (const chunk of chunks) {
    const part = chunk.subarray(0, sampleCount - written);
    data.set(part, written);
    written += part.length;
  }
  return new Uint8Array(file);
}
