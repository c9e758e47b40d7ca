import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { t } from '@/text';

export type StreamedPreviewKind = 'video' | 'audio' | 'image' | 'pdf' | 'text' | 'office' | 'html' | 'binary';

export type StreamedFilePreviewProps = {
  sessionId: string;
  /** On its machine. */
  filePath: string;
  fileName: string;
  previewKind: StreamedPreviewKind;
  /** Counts when the machine names none. */
  mimeType: string;
};

/**
 * On phones: a file that comes from another machine through the relay, by way of the file cache. It fills its parent.
 * STAND-IN: fetches nothing yet, as if the relay could not be reached.
 */
export function StreamedFilePreview(_props: StreamedFilePreviewProps) {
  return <CenteredNotice icon="cloud-offline-outline" hint={t('files.streamUnavailable')} />;
}
