import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import type { MediaPlayerProps } from './MediaPlayer';

/** Sound has the same controls, over a black ground. */
export function MediaPlayer({ uri, title, onError }: MediaPlayerProps) {
  const player = useVideoPlayer(uri, (created) => created.play());
  const hear = useEffectEvent((status: string, message: string | undefined) => {
    if (status === 'error') onError(message || 'unknown');
  });
  useEffect(() => {
    const subscription = player.addListener('statusChange', ({ status, error }) =>
      hear(status, error?.message),
    );
    return () => subscription.remove();
  }, [player]);
  return (
    <VideoView
      player={player}
      nativeControls
      contentFit="contain"
      fullscreenOptions={{ enable: true }}
      accessibilityLabel={title}
      testID="file-player"
      style={styles.player}
    />
  );
}

const styles = StyleSheet.create({ player: { flex: 1, width: '100%', backgroundColor: '#000' } });
