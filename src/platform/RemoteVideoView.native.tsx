import { RTCView } from '@livekit/react-native-webrtc';
import { StyleSheet } from 'react-native';
import type { RemoteVideoViewProps } from './RemoteVideoView';

export function RemoteVideoView({ stream, onSize }: RemoteVideoViewProps) {
  return (
    <RTCView
      streamURL={streamUrl(stream)}
      objectFit="contain"
      onDimensionsChange={({ nativeEvent: { width, height } }) => onSize({ width, height })}
      style={StyleSheet.absoluteFill}
    />
  );
}

/** The library for phones adds this method to streams, which browsers lack. */
function streamUrl(stream: object): string {
  return 'toURL' in stream && typeof stream.toURL === 'function' ? String(stream.toURL()) : '';
}
