/** Previews an attachment of a message: a file that the server stores, or one somewhere on the web. */

import { groupAttachmentUrl } from '@/components/fileCards/previewGroups';
import { SignInNotice } from '@/components/machines/SignInNotice';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useIsMounted } from '@/hooks/useIsMounted';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { MOBILE_DOWNLOAD_MAX_BYTES } from '@/sync/cache/fileCache';
import { t } from '@/text';
import { saveUriFile } from '@/utils/saveFile';
import { FilePreviewPage } from '../FilePreviewPage';
import { openDocumentLink } from '../openDocumentLink';
import { PreviewInlineImage } from '../PreviewInlineImage';
import { FileTextPreview } from '../text/FileTextPreview';
import { useFileCacheGeneration } from '../useFileCacheGeneration';
import { NativeFilePreview } from '../viewer/NativeFilePreview';
import {
  type AttachmentContent,
  type AttachmentFile,
  canSaveAttachment,
  findAttachment,
  readAttachment,
} from './loadAttachment';

export type AttachmentFilePreviewProps = { fileId?: string; sourceKey?: string; name?: string };

export function AttachmentFilePreview({ fileId, sourceKey, name: givenName }: AttachmentFilePreviewProps) {
  const name = givenName || 'file';
  const account = useFileCacheGeneration();
  const file = useKeyedLoad([account, fileId ?? '', sourceKey ?? ''], (_key, { signal }) =>
    findAttachment({ fileId, sourceUrl: sourceKey && groupAttachmentUrl(sourceKey) }, signal),
  );
  const content = useKeyedLoad(
    file.data && [account, file.data.url, name],
    (_key, { signal }) => (file.data ? readAttachment(file.data, name, signal) : Promise.reject()),
    // Reading the body has a deadline of its own, which only ends a transfer that stalls.
    { deadlineMs: null },
  );
  const failed = file.error ? file : content.error ? content : null;
  const isSignedIn = useIsSignedIn();

  return (
    <FilePreviewPage name={name} actions={<SaveButton key={account} file={file.data} name={name} />}>
      {fileId && !isSignedIn ? (
        <SignInNotice />
      ) : failed ? (
        <CenteredNotice icon={null} hint={t('files.streamUnavailable')}>
          <Button
            label={t('common.retry')}
            variant="secondary"
            size="compact"
            loading={failed.loading}
            onPress={() => void failed.reload()}
          />
        </CenteredNotice>
      ) : content.data ? (
        <Content content={content.data} name={name} file={file.data} />
      ) : (
        <CenteredNotice hint={t('common.loading')} />
      )}
    </FilePreviewPage>
  );
}

type ContentProps = { content: AttachmentContent; name: string; file: AttachmentFile | undefined };

function Content({ content, name, file }: ContentProps) {
  const follow = (href: string) => {
    // A link that leads nowhere does nothing.
    openDocumentLink(href, { path: name, baseUrl: file?.url }).catch(() => {});
  };
  switch (content.kind) {
    case 'text':
      if (!content.text) return <CenteredNotice icon={null} hint={t('files.fileEmpty')} />;
      return <FileTextPreview text={content.text} path={name} onLink={follow} />;
    case 'image':
      return <PreviewInlineImage uri={content.uri} />;
    case 'native':
      return <NativeFilePreview file={content.file} title={name} onLink={follow} />;
    case 'refused':
      return <CenteredNotice icon={null} hint={refusalText(content.reason)} />;
  }
}

function refusalText(reason: 'binary' | 'mobileLimit' | 'previewLimit'): string {
  switch (reason) {
    case 'binary':
      return t('files.cannotDisplayBinary');
    case 'mobileLimit':
      return t('files.fileTooLargeForMobile', { limitMb: Math.round(MOBILE_DOWNLOAD_MAX_BYTES / 1_048_576) });
    case 'previewLimit':
      return t('files.fileTooLargeToPreview');
  }
}

function SaveButton({ file, name }: { file: AttachmentFile | undefined; name: string }) {
  const isShown = useIsMounted();
  const save = async () => {
    if (!file) return;
    const saved = await saveUriFile({ uri: file.url, fileName: name, isActive: () => isShown.current });
    // A save that ended because the page was closed is no failure.
    if (isShown.current && !saved.ok) throw new Error(saved.message);
  };
  return (
    <Button
      label={t('files.saveToFiles')}
      size="compact"
      disabled={!file || !canSaveAttachment(file)}
      action={save}
      testID="file-save"
    />
  );
}
