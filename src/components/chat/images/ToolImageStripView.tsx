import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { messageGalleryEntries } from '@/components/media/galleryModel';
import type { ToolImageStrip } from '@/sync/transcript/items/toolGroup';
import { ui } from '@/theme/sizeTokens';
import { ChatImageRow } from './ChatImageRow';
import { imagePreviewOpener } from './imagePreview';

/** The images that a run of tool calls made, as one row of the chat. */
export const ToolImageStripView = memo(function ToolImageStripView({
  strip,
  sessionId,
}: {
  strip: ToolImageStrip;
  sessionId: string;
}) {
  const entries = strip.messages.flatMap(({ id, images }) => messageGalleryEntries(id, images));
  return (
    <View testID="tool-image-strip" style={styles.column}>
      <ChatImageRow
        entries={entries}
        sessionId={sessionId}
        onPress={imagePreviewOpener(sessionId, entries)}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  column: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[3],
  },
});
