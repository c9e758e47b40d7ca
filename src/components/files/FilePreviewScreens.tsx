/** The screens of both preview routes. A group may hold files of either kind, so each shows both. */
import { useLocalSearchParams } from 'expo-router';
import { AttachmentFilePreview } from './attachment/AttachmentFilePreview';
import { FilePreviewPager } from './FilePreviewPager';
import type { PreviewEntry } from './previewEntries';
import { pushPreview } from './previewPush';
import { SessionFilePreview } from './session/SessionFilePreview';

/** For an attachment of a message. */
export function AttachmentFileScreen() {
  const { name, fileId, sourceKey, group } =
    useLocalSearchParams<Partial<Record<'name' | 'fileId' | 'sourceKey' | 'group', string>>>();
  const initial: PreviewEntry = { kind: 'attachment', name: name || 'file', fileId, sourceKey, group };
  return <FilePreviewPager initial={initial} render={renderPreview} />;
}

/** For a file on the machine of a conversation. */
export function FileScreen() {
  const { id, path = '', group } = useLocalSearchParams<{ id: string; path?: string; group?: string }>();
  const initial: PreviewEntry = { kind: 'session', sessionId: id, encodedPath: path, group };
  return <FilePreviewPager initial={initial} render={renderPreview} />;
}

function renderPreview(entry: PreviewEntry) {
  if (entry.kind === 'attachment') return <AttachmentFilePreview {...entry} />;
  const { sessionId, encodedPath } = entry;
  return <SessionFilePreview sessionId={sessionId} encodedPath={encodedPath} pushRoute={pushPreview} />;
}
