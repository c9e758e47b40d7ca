import ringtone from '@/assets/ringtone.wav';
import { recordingAudioSession } from './audioCapture';

/** Plays through the speaker, even while the phone is set to silent. */
export function playRingtone(): () => void {
  const user = {};
  let isStopped = false;
  let close = async () => {};
  const play = async () => {
    const { AudioContext } = await import('react-native-audio-api');
    // The same audio session as for dictation, which goes on while the phone rings.
    await recordingAudioSession.configure();
    await recordingAudioSession.activate(user);
    if (isStopped) return;
    const context = new AudioContext();
    close = () => context.close();
    const buffer = await context.decodeAudioData(ringtone);
    if (isStopped) return;
    const source = context.createBufferSource();
    source.buffer = buffer;
    source.loop = true;
    source.connect(context.destination);
    source.start();
  };
  // A phone that can't play it still vibrates and shows who calls.
  const playing = play().catch(() => {});
  const end = async () => {
    await playing;
    await close().catch(() => {});
    await recordingAudioSession.release(user);
  };
  return () => {
    isStopped = true;
    end().catch(() => {});
  };
}
