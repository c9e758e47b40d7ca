import { View } from 'react-native';
import { messageGalleryEntries } from '@/components/media/galleryModel';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { ChatImageRow } from '../images/ChatImageRow';
import type { OpenImagePreview } from '../images/imagePreview';

type MessageImagesProps = {
  message: { id: string; images?: DisplayImage[] };
  sessionId: string;
  onPress: OpenImagePreview;
};

/** The row of pictures inside a bubble. */
export function MessageImages({ message, sessionId, onPress }: MessageImagesProps) {
  if (!message.images?.length) return null;
  return (
    <View style={{ marginTop: ui.space[2], marginBottom: ui.space[1] }}>
      <ChatImageRow
        entries={messageGalleryEntries(message.id, message.images)}
        sessionId={sessionId}
        onPress={onPress}
      />
    </View>
  );
}
