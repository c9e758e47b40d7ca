import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Picture } from './Picture';
import { fittedSize, type Size } from './stageMotion';

/** Readable on the gallery's dark background, and on a page of either theme. */
const FAINT = '#808086';

type StagePictureProps = {
  uri: string;
  /** The available space. */
  box: Size;
  /** False for a neighbour, which is only visible while paging. */
  isCurrent: boolean;
  testID?: string;
};

/** A picture on the stage, or a text when it can't be loaded. */
export function StagePicture({ uri, box, isCurrent, testID }: StagePictureProps) {
  // Kept when a larger version replaces the same picture.
  const [size, setSize] = useState<Size | null>(null);
  const [failedUri, setFailedUri] = useState<string | null>(null);
  const fitted = fittedSize(size, box);

  if (failedUri === uri) {
    return (
      <View testID={testID} style={styles.failed}>
        <Icon name="image-outline" size={28} color={FAINT} />
        <Text style={styles.words}>{t('i18nSession.imageUnavailable')}</Text>
      </View>
    );
  }
  return (
    <View testID={testID} style={[fitted, !size && styles.hidden]}>
      <Picture
        uri={uri}
        fit="contain"
        zoomable={isCurrent}
        onSize={({ width, height }) => setSize({ width, height })}
        onError={() => setFailedUri(uri)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  hidden: { opacity: 0 },
  failed: { alignItems: 'center', gap: ui.space[2] },
  words: { ...ui.type.label, color: FAINT },
});
