import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { SandboxedHtmlFrame } from '@/components/generativeUi/sandbox/SandboxedHtmlFrame';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { submitAsUser } from '@/sync/outbox/submitAsUser';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { FileRows } from '../changes/FileRows';
import { folderRows } from '../changes/filesRows';
import { MeasuredArea } from '../MeasuredArea';
import { openDocumentLink } from '../openDocumentLink';
import { PreviewInlineImage } from '../PreviewInlineImage';
import { FileTextPreview } from '../text/FileTextPreview';
import { NativeFilePreview } from '../viewer/NativeFilePreview';
import type { SessionFileContent as Content } from './loadSessionFile';

export type SessionFileContentProps = {
  content: Exclude<Content, { kind: 'external' | 'streamed' }>;
  sessionId: string;
  path: string;
  /** Opens links within the document. */
  pushRoute: (href: string) => void;
  /** Called when the file can't be played or shown. Without it, the view says so itself. */
  onError?: (message: string) => void;
};

/** Shows the content of a conversation's file. It fills its parent. */
export function SessionFileContent({
  content,
  sessionId,
  path,
  pushRoute,
  onError,
}: SessionFileContentProps) {
  const name = fileCardName(path);
  const follow = (href: string) => {
    // A link that leads nowhere does nothing.
    openDocumentLink(href, { sessionId, path, pushRoute }).catch(() => {});
  };
  switch (content.kind) {
    case 'text':
    case 'html':
      if (!content.text) return <CenteredNotice icon="document-outline" title={t('files.fileEmpty')} />;
      if (content.kind === 'text') return <FileTextPreview text={content.text} path={path} onLink={follow} />;
      return (
        <MeasuredArea>
          {(height) => (
            <SandboxedHtmlFrame
              mode="page"
              height={height}
              title={name}
              source={content.text}
              submitSource={{ kind: 'file', path, sessionId }}
              deliver={(text) => submitAsUser(sessionId, text)}
              testID="file-html"
            />
          )}
        </MeasuredArea>
      );
    case 'image':
      return <PreviewInlineImage uri={content.uri} />;
    case 'native':
      return <NativeFilePreview file={content.file} title={name} onLink={follow} onError={onError} />;
    case 'folder':
      return content.entries.length > 0 ? (
        <View style={styles.folder}>
          <FileRows sessionId={sessionId} rows={folderRows(path, content.entries)} />
        </View>
      ) : (
        <CenteredNotice icon="folder-outline" title={t('files.folderEmpty')} />
      );
    case 'binary':
      return <CenteredNotice icon="document-outline" hint={t('files.cannotDisplayBinary')} />;
  }
}

const styles = StyleSheet.create((theme) => ({
  folder: {
    flex: 1,
    minHeight: 0,
    paddingTop: ui.space[3],
    backgroundColor: theme.colors.groupped.background,
  },
}));
