/** What another app shared, as it will reach the persona. */
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { RemoteImage } from '@/components/media/RemoteImage';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { sharedFileAddress } from '@/platform/sharedFiles';
import { formatAttachmentSize } from '@/sync/attachments/fileNames';
import { canPreviewImage, describeShare } from '@/sync/share/shareContent';
import type { ShareDraft, ShareFile } from '@/sync/share/shareDraft';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';

export function SharePreview({ draft }: { draft: ShareDraft }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { subject, text, files: shared } = draft;
  // Depends only on the shared content, so that typing a message doesn't read a long text again.
  const { links, note, images, files } = describeShare({ text, files: shared });
  if (!subject && !note && links.length + images.length + files.length === 0) return null;
  return (
    <ScrollView
      testID="share-preview"
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      style={styles.preview}
      contentContainerStyle={styles.content}
    >
      {!!subject && (
        <Text numberOfLines={2} style={styles.subject} testID="share-subject">
          {subject}
        </Text>
      )}
      {links.map((link, index) => (
        <View key={link} style={styles.row} testID={`share-link-${index}`}>
          <View style={styles.linkIcon}>
            <Icon name="link-outline" size={16} color={textSecondary} />
          </View>
          <Text numberOfLines={2} style={styles.link}>
            {link}
          </Text>
        </View>
      ))}
      {!!note && (
        <Text numberOfLines={4} style={styles.note} testID="share-text">
          {note}
        </Text>
      )}
      {images.length > 0 && (
        <View style={styles.images}>
          {images.map((image, index) => (
            <ImageTile key={index} image={image} testID={`share-image-${index}`} />
          ))}
        </View>
      )}
      {files.map(({ name, size }, index) => (
        <View key={index} style={styles.row} testID={`share-file-${index}`}>
          <FileIcon fileName={name} size={FILE_ICON} />
          <Text numberOfLines={1} style={styles.fileName}>
            {revealHidden(name)}
          </Text>
          <Text style={styles.size}>{` · ${formatAttachmentSize(size) ?? `${size} B`}`}</Text>
        </View>
      ))}
    </ScrollView>
  );
}

function ImageTile({ image, testID }: { image: ShareFile; testID: string }) {
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={image.name}
      style={styles.tile}
      testID={testID}
    >
      {canPreviewImage(image) ? (
        <RemoteImage uri={sharedFileAddress(image.uri)} style={styles.picture} />
      ) : (
        <FileIcon fileName={image.name} size={28} />
      )}
    </View>
  );
}

const FILE_ICON = 20;
const TILE = 72;

const styles = StyleSheet.create((theme) => ({
  // Shrinks before the message and the buttons do.
  preview: { flexGrow: 0, flexShrink: 1, minHeight: 0 },
  content: { gap: ui.space[2] },
  subject: { ...ui.type.body, ...semiBoldText() },
  row: { flexDirection: 'row', alignItems: 'center' },
  linkIcon: { width: FILE_ICON, alignItems: 'center' },
  link: { ...ui.type.bodySmall, flex: 1, marginLeft: ui.space[2], color: theme.colors.textSecondary },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  images: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  tile: {
    width: TILE,
    height: TILE,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  picture: { width: TILE, height: TILE },
  fileName: { ...ui.type.bodySmall, flexShrink: 1, marginLeft: ui.space[2] },
  size: { ...ui.type.bodySmall, flexShrink: 0, color: theme.colors.textSecondary },
}));
