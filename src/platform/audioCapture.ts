/** The microphone, as a stream of samples. */
import { createResampler } from '@/utils/resampler';

/** A context that doesn't run by then records nothing. */
const STARTS_WITHIN_MS = 2000;

export type RecordingPermission = { granted: boolean; canAskAgain?: boolean };

export type SampleRecorderOptions = {
  sampleRate: number;
  /** Samples in each block; the platform may deliver a few more or less. */
  blockSamples: number;
  /** Receives one channel, of which only the first `count` samples belong to the block. */
  onSamples(samples: Float32Array, count: number): void;
  /**
   * The microphone was taken away: unplugged, no longer allowed, or needed by a phone call. Android also takes it from
   * an app that the user leaves. Nothing is recorded any more. In a browser, the recording may also never have begun.
   */
  onLost(): void;
};

export type SampleRecorder = { stop(): Promise<void> };

/** The device's audio session, which features share. Browsers keep their own. A user is any object. */
export type RecordingAudioSession = {
  /** Allows the app to record, and to play sound while the phone is set to silent. */
  configure(): Promise<void>;
  activate(user: object): Promise<void>;
  /** Only keeps others from ending the session: a call activates it in its own way. */
  hold(user: object): Promise<void>;
  /** Ends the session with its last user, since that silences everything. Other apps then play on. */
  release(user: object): Promise<void>;
};

/** Browsers offer a microphone only in a secure context: over https, or from this computer. */
export const canRecordAudio = (): boolean =>
  typeof AudioWorkletNode !== 'undefined' && navigator.mediaDevices !== undefined;

/** Asks the user if necessary. Rejects when there is no microphone. */
export async function requestRecordingPermission(): Promise<RecordingPermission> {
  if ((await permissionState()) === 'granted') return { granted: true };
  try {
    endStream(await navigator.mediaDevices.getUserMedia({ audio: true }));
    return { granted: true };
  } catch (error) {
    if (!(error instanceof DOMException) || error.name !== 'NotAllowedError') throw error;
    return { granted: false, canAskAgain: (await permissionState()) === 'prompt' };
  }
}

/** Never asks the user. */
export const isRecordingAllowed = async (): Promise<boolean> => (await permissionState()) === 'granted';

export const recordingAudioSession: RecordingAudioSession = {
  configure: async () => {},
  activate: async () => {},
  hold: async () => {},
  release: async () => {},
};

export async function startSampleRecorder(options: SampleRecorderOptions): Promise<SampleRecorder> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
  // Without this the page would go on recording silence. A track that the page stops itself fires no event.
  for (const track of stream.getTracks()) track.addEventListener('ended', options.onLost, { once: true });
  const context = new AudioContext();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = async () => {
    clearTimeout(timer);
    endStream(stream);
    await context.close();
  };
  try {
    await listen(context, stream, options);
    // Not awaited: until the user has touched the page, some browsers leave this unanswered.
    void context.resume();
    // On a device without a sound output it may never run, and no event says so.
    timer = setTimeout(() => context.state !== 'running' && options.onLost(), STARTS_WITHIN_MS);
    return { stop };
  } catch (error) {
    await stop();
    throw error;
  }
}

/** Runs in the audio thread, where sound arrives in pieces of 128 samples. */
const COLLECTOR = `registerProcessor('block-collector', class extends AudioWorkletProcessor {
  constructor({ processorOptions }) {
    super();
    this.block = new Float32Array(processorOptions.length);
    this.filled = 0;
  }
  process([[samples = []]]) {
    for (const sample of samples) {
      this.block[this.filled++] = sample;
      if (this.filled < this.block.length) continue;
      this.port.postMessage(this.block);
      this.filled = 0;
    }
    return true;
  }
});`;

async function listen(
  context: AudioContext,
  stream: MediaStream,
  { sampleRate, blockSamples, onSamples }: SampleRecorderOptions,
): Promise<void> {
  const address = URL.createObjectURL(new Blob([COLLECTOR], { type: 'text/javascript' }));
  await context.audioWorklet.addModule(address).finally(() => URL.revokeObjectURL(address));
  const collector = new AudioWorkletNode(context, 'block-collector', {
    channelCount: 1,
    channelCountMode: 'explicit',
    processorOptions: { length: Math.round((blockSamples * context.sampleRate) / sampleRate) },
  });
  // Not every browser converts the rate of a microphone by itself.
  const resample = createResampler(context.sampleRate, sampleRate);
  collector.port.onmessage = ({ data }: MessageEvent<Float32Array>) => {
    const samples = resample(data);
    onSamples(samples, samples.length);
  };
  // A node without a destination may not run. This one outputs silence.
  context.createMediaStreamSource(stream).connect(collector).connect(context.destination);
}

async function permissionState(): Promise<PermissionState | null> {
  try {
    return (await navigator.permissions.query({ name: 'microphone' })).state;
  } catch {
    // Some browsers can't be queried about the microphone.
    return null;
  }
}

function endStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
