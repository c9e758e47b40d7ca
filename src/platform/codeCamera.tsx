/** The back camera as a reader of QR codes. Browsers have one only where they can read codes by themselves. */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { pause } from '@/utils/pause';

export type CodeCamera =
  | { access: 'granted' /** Fills its parent. */; view: ReactNode }
  /** Also while the answer is not known yet. */
  | { access: 'askable'; ask: () => void }
  | { access: 'refused'; openSettings: (() => void) | null };

declare const BarcodeDetector: new (options: {
  formats: string[];
}) => { detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]> };

const READ_PAUSE_MS = 150;
const FILL = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' } as const;

export function canScanCodes(): boolean {
  return typeof BarcodeDetector !== 'undefined' && navigator.mediaDevices !== undefined;
}

/** Requests the camera when first used. `onCode` is called for every read, also repeatedly for the same code. */
export function useCodeCamera(onCode: (text: string) => void): CodeCamera {
  const [request, setRequest] = useState<object | null>(() => (canScanCodes() ? {} : null));
  const [stream, setStream] = useState<MediaStream | null>(null);

  useEffect(() => {
    if (!request) return;
    let wanted = true;
    const opening = navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
    opening.then(
      (opened) => wanted && setStream(opened),
      () => wanted && setRequest(null),
    );
    return () => {
      wanted = false;
      // A camera that never opened needs no closing.
      opening.then(stopStream, () => {});
    };
  }, [request]);

  if (!request) return { access: 'refused', openSettings: null };
  if (!stream) return { access: 'askable', ask: () => setRequest({}) };
  return { access: 'granted', view: <Viewfinder stream={stream} onCode={onCode} /> };
}

function Viewfinder({ stream, onCode }: { stream: MediaStream; onCode: (text: string) => void }) {
  const element = useRef<HTMLVideoElement>(null);
  const report = useEffectEvent(onCode);

  useEffect(() => {
    const video = element.current;
    if (!video) return;
    video.srcObject = stream;
    const reading = new AbortController();
    void readCodes(video, reading.signal, (text) => report(text));
    return () => reading.abort();
  }, [stream]);

  return <video ref={element} autoPlay muted playsInline style={FILL} />;
}

async function readCodes(video: HTMLVideoElement, signal: AbortSignal, report: (text: string) => void) {
  const detector = new BarcodeDetector({ formats: ['qr_code'] });
  while (!signal.aborted) {
    // This fails until the first frame has arrived.
    const [code] = await detector.detect(video).catch(() => []);
    if (code && !signal.aborted) report(code.rawValue);
    await pause(READ_PAUSE_MS, signal);
  }
}

function stopStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
