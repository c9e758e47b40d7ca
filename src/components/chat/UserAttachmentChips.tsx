/*
 * Draws a file card for each attachment of a message, stacked at the end edge, or nothing when
 * there are none. The hook for the session's files resolves a path for the card and opens the
 * preview, which gets the pressed path together with the other paths of the message. An attachment
 * without a path keeps its card, but the card is disabled.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FileCard } from '@/components/files/FileCard';
import { fileCardSubtitle } from '@/components/files/fileCardText';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import type { BubbleAttachment } from '@/sync/transcript/records/messageMeta';
import { ui } from '@/theme/sizeTokens';

export type UserAttachmentChipsProps = {
  sessionId: string;
  messageId: string;
  attachments: readonly BubbleAttachment[];
};

/** The files that came with a message of the user. */
export function UserAttachmentChips({ sessionId, messageId, attachments }: UserAttachmentChipsProps) {
  const files = useSessionFiles(sessionId);
  if (attachments.length === 0) return null;
  // An empty array disappears in flatMap, so missing and empty paths drop out: "a", undefined, "b"
  // gives ["a", "b"].
  const paths = attachments.flatMap(({ path }) => path || []);

  return (
    <View style={styles.chips}>
      {attachments.map(({ name, path, size }, index) => {
        // The index keeps the key unique when two attachments share a name or path.
        const id = `attachment-chip-${messageId}-${index}`;
        return (
          <View key={id} style={styles.chip}>
            <FileCard
              testID={id}
              name={name}
              subtitle={fileCardSubtitle(name, size)}
              absolutePath={path ? files.resolve(path) : ''}
              canUseLocalFilesystem={files.isLocal}
              disabled={!path}
              onOpen={() => path && files.preview(path, paths)}
              reason="user-attachment-chip"
            />
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { alignItems: 'flex-end', gap: ui.space[2], marginVertical: ui.space[1] },
  chip: { maxWidth: '100%' },
});
