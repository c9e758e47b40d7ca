import { useSessionFiles } from '@/components/files/useSessionFiles';
import { MarkdownView, type MarkdownViewProps } from '@/components/markdown/MarkdownView';
import { submitAsUser } from '@/sync/outbox/submitAsUser';

/**
 * Markdown that an agent wrote. Pressing an option answers the agent, and the files that it names open from its
 * workspace.
 */
export function ReplyMarkdown(props: MarkdownViewProps & { sessionId: string }) {
  const { sessionId } = props;
  const { isLocal, resolve, preview } = useSessionFiles(sessionId);
  // The answer's own bubble shows when it fails.
  const answer = ({ title }: { title: string }) => submitAsUser(sessionId, title).catch(() => {});
  return (
    <MarkdownView
      {...props}
      onOptionPress={answer}
      onLocalFilePress={preview}
      canUseLocalFilesystem={isLocal}
      resolveLocalFilePath={resolve}
    />
  );
}
