import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import type { MediaPlayerProps } from './MediaPlayer';

/** Audio has the same controls, on a black background. */
export function MediaPlayer({ uri, title, onError }: MediaPlayerProps) {
  const player = useVideoPlayer(uri, (created) => created.play());
  const handleStatus = useEffectEvent((status: string, message: string | undefined) => {
    if (status === 'error') onError(message || 'unknown');
  });
  useEffect(() => {
    const subscription = player.addListener('statusChange', ({ status, error }) =>
      handleStatus(status, error?.message),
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
