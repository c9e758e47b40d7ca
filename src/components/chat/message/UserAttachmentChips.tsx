import { FileCard, FileCardColumn } from '@/components/fileCards/FileCard';
import { fileCardSubtitle } from '@/components/fileCards/fileCardText';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import type { BubbleAttachment } from '@/sync/transcript/records/messageMeta';

export type UserAttachmentChipsProps = {
  sessionId: string;
  messageId: string;
  attachments: readonly BubbleAttachment[];
};

/** The files that came with a message of the user. */
export function UserAttachmentChips({ sessionId, messageId, attachments }: UserAttachmentChipsProps) {
  const files = useSessionFiles(sessionId);
  if (attachments.length === 0) return null;
  const paths = attachments.flatMap(({ path }) => path || []);

  return (
    <FileCardColumn atEnd>
      {attachments.map(({ name, path, size }, index) => {
        const id = `attachment-chip-${messageId}-${index}`;
        return (
          <FileCard
            key={id}
            testID={id}
            name={name}
            subtitle={fileCardSubtitle(name, size)}
            absolutePath={path ? files.resolve(path) : ''}
            canUseLocalFilesystem={files.isLocal}
            disabled={!path}
            onOpen={() => path && files.preview(path, paths)}
            reason="user-attachment-chip"
          />
        );
      })}
    </FileCardColumn>
  );
}
