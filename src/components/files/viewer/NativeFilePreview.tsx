/** Documents, films and sound: what is neither text nor picture. It fills its parent. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SandboxWebView } from '@/components/generativeUi/sandbox/SandboxWebView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { onDemand } from '@/components/ui/onDemand';
import { officePageLink } from '@/files/office/officePage';
import { t } from '@/text';

const PdfView = onDemand(async () => (await import('./PdfView')).PdfView);
const MediaPlayer = onDemand(async () => (await import('./MediaPlayer')).MediaPlayer);

export type NativeFile =
  /** `uri`: an http(s), data, blob or file address, or one of the desktop host. */
  | { kind: 'pdf' | 'video' | 'audio'; uri: string }
  /** From `buildOfficeViewerHtml`. */
  | { kind: 'page'; html: string };

export type NativeFilePreviewProps = {
  file: NativeFile;
  /** What a screen reader calls it. */
  title: string;
  /** The file can't be had, or can't be shown here. Without it, the view says so itself. */
  onError?: (message: string) => void;
  /** Takes the links of a document. */
  onLink?: (href: string) => void;
};

export function NativeFilePreview({ file, title, onError, onLink }: NativeFilePreviewProps) {
  const uri = file.kind === 'page' ? null : file.uri;
  const [failedUri, setFailedUri] = useState<string | null>(null);
  const fail = (message: string) => {
    if (onError) onError(message);
    else setFailedUri(uri);
  };
  if (failedUri !== null && failedUri === uri) {
    const hint = file.kind === 'video' ? t('files.videoPlaybackFailed') : t('files.cannotDisplayBinary');
    return <CenteredNotice icon="alert-circle-outline" hint={hint} />;
  }
  const shared = { title, onError: fail };
  switch (file.kind) {
    case 'page': {
      const hear = (text: string) => {
        const href = officePageLink(text);
        if (href) onLink?.(href);
      };
      return (
        <View style={styles.desk}>
          <SandboxWebView document={file.html} onMessage={hear} title={title} testID="file-page" />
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
