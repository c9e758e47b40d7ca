/** The screens of both preview routes. A group may hold files of either kind, so each shows both. */
import { useLocalSearchParams } from 'expo-router';
import type { PreviewEntry, SessionFileEntry } from '@/components/fileCards/previewEntries';
import { pushPreview } from '@/components/fileCards/previewPush';
import { MissingSessionState } from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { useSession } from '@/sync/store/sessionHooks';
import { AttachmentFilePreview } from './attachment/AttachmentFilePreview';
import { FilePreviewPager } from './FilePreviewPager';
import { SessionFilePreview } from './session/SessionFilePreview';

/** The preview of a message's attachment. */
export function AttachmentFileScreen() {
  const {
    name = 'file',
    fileId,
    sourceKey,
    group,
  } = useLocalSearchParams<Partial<Record<'name' | 'fileId' | 'sourceKey' | 'group', string>>>();
  const initial: PreviewEntry = { kind: 'attachment', name, fileId, sourceKey, group };
  return <FilePreviewPager initial={initial} render={renderPreview} />;
}

/** The preview of a file on a conversation's machine. */
export function FileScreen() {
  const { id, path = '', group } = useLocalSearchParams<{ id: string; path?: string; group?: string }>();
  const initial: PreviewEntry = { kind: 'session', sessionId: id, encodedPath: path, group };
  return <FilePreviewPager initial={initial} render={renderPreview} />;
}

function renderPreview(entry: PreviewEntry) {
  if (entry.kind === 'attachment') return <AttachmentFilePreview {...entry} />;
  return <SessionFile {...entry} />;
}

/** After a reload, the conversation may be on none of the loaded lists and has to be looked up first. */
function SessionFile({ sessionId, encodedPath, isStaged }: SessionFileEntry) {
  const session = useSession(sessionId);
  const { view, retry } = useMissingSessionResolver(sessionId, session);
  if (!session) return <MissingSessionState view={view} onRetry={retry} />;
  return (
    <SessionFilePreview
      sessionId={sessionId}
      encodedPath={encodedPath}
      isStaged={isStaged}
      pushRoute={pushPreview}
    />
  );
}
