/** Draws the video of a room's track: whole, in the middle, and without its sound. */
import { useEffect, useRef } from 'react';

export type RemoteVideoViewProps = {
  stream: MediaStream;
  /** Reports the size of the picture once it is known, and whenever it changes. */
  onSize: (size: { width: number; height: number }) => void;
};

export function RemoteVideoView({ stream, onSize }: RemoteVideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    element.srcObject = stream;
    return () => {
      element.srcObject = null;
    };
  }, [stream]);
  return (
    <video
      ref={video}
      autoPlay
      muted
      playsInline
      onResize={({ currentTarget: { videoWidth: width, videoHeight: height } }) => onSize({ width, height })}
      style={{ width: '100%', height: '100%', objectFit: 'contain', pointerEvents: 'none' }}
    />
  );
}
