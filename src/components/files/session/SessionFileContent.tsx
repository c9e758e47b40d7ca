import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { fileCardName } from '@/components/fileCards/fileCardText';
import { SandboxedHtmlFrame } from '@/components/generativeUi/sandbox/SandboxedHtmlFrame';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useWindowValue } from '@/hooks/useWindowValue';
import { submitAsUser } from '@/sync/outbox/submitAsUser';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { FileRows } from '../changes/FileRows';
import { folderRows } from '../changes/filesRows';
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
      if (!content.text) return <CenteredNotice icon={null} hint={t('files.fileEmpty')} />;
      if (content.kind === 'text') return <FileTextPreview text={content.text} path={path} onLink={follow} />;
      return (
        <MediaFrame>
          <SandboxedHtmlFrame
            mode="page"
            title={name}
            source={content.text}
            submitSource={{ kind: 'file', path, sessionId }}
            deliver={(text) => submitAsUser(sessionId, text)}
            testID="file-html"
          />
        </MediaFrame>
      );
    case 'image':
      return (
        <MediaFrame height={IMAGE_HEIGHT}>
          <PreviewInlineImage uri={content.uri} />
        </MediaFrame>
      );
    case 'native':
      return (
        <MediaFrame>
          <NativeFilePreview file={content.file} title={name} onLink={follow} onError={onError} />
        </MediaFrame>
      );
    case 'folder':
      return content.entries.length > 0 ? (
        <View style={styles.folder}>
          <FileRows sessionId={sessionId} rows={folderRows(path, content.entries)} />
        </View>
      ) : (
        <CenteredNotice icon={null} hint={t('files.folderEmpty')} />
      );
    case 'binary':
      return <CenteredNotice icon={null} hint={t('files.cannotDisplayBinary')} />;
  }
}

const IMAGE_HEIGHT = 560;
const SHARE_OF_WINDOW = 0.72;

/** In a low window the frame shrinks, since documents in it scroll themselves. */
function MediaFrame({ height, children }: { height?: number; children: ReactNode }) {
  const ofWindow = useWindowValue((window) => Math.round(SHARE_OF_WINDOW * window.height));
  return (
    <View style={styles.media}>
      <View style={[styles.frame, { height: height ?? ofWindow }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  media: { flex: 1, minHeight: 0, padding: ui.space[4] },
  frame: {
    flexShrink: 1,
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
    borderColor: theme.colors.divider,
  },
  folder: {
    flex: 1,
    minHeight: 0,
    paddingTop: ui.space[3],
    backgroundColor: theme.colors.groupped.background,
  },
}));
