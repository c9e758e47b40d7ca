import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import type { PictureFit, PictureProps } from './Picture';

export type { PictureFit, PictureProps };

export function Picture({ uri, fit, onError }: PictureProps) {
  return (
    <Image
      source={{ uri }}
      contentFit={fit}
      cachePolicy={uri.startsWith('data:') ? 'memory' : 'memory-disk'}
      onError={onError}
      style={StyleSheet.absoluteFill}
    />
  );
}
