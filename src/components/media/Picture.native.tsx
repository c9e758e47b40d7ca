/*
 * Draws the picture with expo-image over its whole parent. A zoomable one isn't scaled down to its
 * view, and `data:` addresses stay out of the disk cache.
 */
import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import type { PictureFit, PictureProps } from './Picture';

export type { PictureFit, PictureProps };

export function Picture({ uri, fit, zoomable = false, onSize, onError }: PictureProps) {
  return (
    <Image
      source={{ uri }}
      contentFit={fit}
      allowDownscaling={!zoomable}
      cachePolicy={uri.startsWith('data:') ? 'memory' : 'memory-disk'}
      onLoad={({ source }) => onSize?.(source)}
      onError={onError}
      style={StyleSheet.absoluteFill}
    />
  );
}
