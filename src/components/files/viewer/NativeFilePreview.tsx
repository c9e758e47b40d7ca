/** Previews documents, video and audio. It fills its parent. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SandboxWebView } from '@/components/generativeUi/sandbox/SandboxWebView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { onDemand } from '@/components/ui/onDemand';
import { OFFICE_PAGE_FAILED, officePageLink } from '@/files/office/officePage';
import { t } from '@/text';

const PdfView = onDemand(async () => (await import('./PdfView')).PdfView);
const MediaPlayer = onDemand(async () => (await import('./MediaPlayer')).MediaPlayer);

export type NativeFile =
  /** `uri` is an http(s), data, blob or file URL, or one of the desktop host. */
  | { kind: 'pdf' | 'video' | 'audio'; uri: string }
  /** From `buildOfficeViewerHtml`. */
  | { kind: 'page'; html: string };

export type NativeFilePreviewProps = {
  file: NativeFile;
  /** The accessible name. */
  title: string;
  /** Called when the file can't be loaded or shown. Without it, the view says so itself. */
  onError?: (message: string) => void;
  /** Called for a link that was pressed in the document. */
  onLink?: (href: string) => void;
};

export function NativeFilePreview({ file, title, onError, onLink }: NativeFilePreviewProps) {
  const content = file.kind === 'page' ? file.html : file.uri;
  const [failedContent, setFailedContent] = useState<string | null>(null);
  const fail = (message: string) => {
    if (onError) onError(message);
    else setFailedContent(content);
  };
  if (failedContent === content) {
    const hint = file.kind === 'video' ? t('files.videoPlaybackFailed') : t('files.cannotDisplayBinary');
    return <CenteredNotice icon={null} hint={hint} />;
  }
  const shared = { title, onError: fail };
  switch (file.kind) {
    case 'page': {
      const handleMessage = (message: unknown) => {
        if (message === OFFICE_PAGE_FAILED) fail(t('files.cannotDisplayBinary'));
        const href = officePageLink(message);
        if (href) onLink?.(href);
      };
      return (
        <View style={styles.desk}>
          <SandboxWebView document={file.html} onMessage={handleMessage} title={title} testID="file-page" />
        </View>
      );
    }
    case 'pdf':
      return (
        <View style={styles.desk}>
          <PdfView key={file.uri} uri={file.uri} {...shared} onLink={onLink} />
        </View>
      );
    case 'video':
    case 'audio':
      return <MediaPlayer key={file.uri} kind={file.kind} uri={file.uri} {...shared} />;
  }
}

const styles = StyleSheet.create((theme) => ({
  desk: { flex: 1, minHeight: 0, backgroundColor: theme.colors.surfaceHighest },
}));
