/** One image of a message, from wherever it is stored. Nothing is loaded for a row that has never been on screen. */

import { memo } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { getImageDownloadUrl } from '@/components/media/fileDownloadUrls';
import {
  ownImageUri,
  resolveAttachmentUri,
  resolveImagePathUri,
  SERVER_THUMBNAIL_PX,
} from '@/components/media/imageSources';
import { useRowHasBeenVisible } from '@/components/media/rowVisibilityContext';
import {
  type ImageLoad,
  useResolvedAttachment,
  useResolvedImagePath,
} from '@/components/media/useResolvedImages';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ImageCell, ImagePlaceholder } from './ImageCell';
import type { OpenImagePreview } from './imagePreview';

/**
 * `uri` is the picture already on screen. `loadOriginal` fetches the full one when called, and is
 * left out where `uri` comes from the image itself.
 */
type Open = (uri: string, loadOriginal?: () => Promise<string>) => void;
type MachineImageProps = { name: string; sessionId: string; enabled: boolean; onPress: Open };

export type ChatImageProps = {
  image: DisplayImage;
  /** For screen readers. */
  name: string;
  sessionId: string;
  /**
   * Handed back with each press, so one `onPress` can serve a whole row and still tell which image
   * was meant.
   */
  galleryKey: string;
  onPress: OpenImagePreview;
};

/**
 * The first source that is present wins: stored object, the image's own address, path on the
 * machine, file id. An image with both an `object_id` and a `file_path` is loaded as an object.
 * With none of the four, nothing is rendered.
 */
export const ChatImage = memo(function ChatImage({
  image,
  name,
  sessionId,
  galleryKey,
  onPress,
}: ChatImageProps) {
  const seen = useRowHasBeenVisible();
  const open: Open = (uri, loadOriginal) => onPress(uri, loadOriginal, galleryKey);
  // The two kinds loaded for a session are rendered at once and get `enabled`, which holds back
  // their loading. The other two have no such switch, so a placeholder stands in for them until
  // the row has been seen.
  const onMachine = { name, sessionId, enabled: seen, onPress: open };

  if (image.object_id) {
    return <ObjectAttachmentImage {...onMachine} objectId={image.object_id} messageId={image.message_id} />;
  }
  const uri = ownImageUri(image);
  if (uri) return seen ? <ImageCell name={name} uri={uri} onPress={() => open(uri)} /> : <ImagePlaceholder />;
  if (image.file_path) return <LocalPathImage {...onMachine} path={image.file_path} />;
  if (image.file_id)
    return seen ? <FileRefImage name={name} fileId={image.file_id} onPress={open} /> : <ImagePlaceholder />;
  return null;
});

function ObjectAttachmentImage(props: MachineImageProps & { objectId: string; messageId?: string }) {
  const { objectId, messageId = '', name, sessionId, enabled, onPress } = props;
  const load = useResolvedAttachment(objectId, messageId, sessionId, 'thumb', { enabled });
  // Called only for the preview; the row itself asks for the thumbnail.
  const loadFull = () => resolveAttachmentUri(objectId, messageId, sessionId, 'full');
  return <LoadedImage name={name} load={load} enabled={enabled} onPress={(uri) => onPress(uri, loadFull)} />;
}

function LocalPathImage({ path, name, sessionId, enabled, onPress }: MachineImageProps & { path: string }) {
  const load = useResolvedImagePath(path, sessionId, { enabled, variant: 'thumb' });
  const open = (uri: string) => onPress(uri, () => resolveImagePathUri(path, sessionId));
  return <LoadedImage name={name} load={load} enabled={enabled} onPress={open} />;
}

/**
 * The order of the checks matters. A `uri` wins over everything, so a picture that is there stays
 * even if `loading` or `error` is set. A retriable failure comes next and makes the placeholder a
 * retry button.
 */
function LoadedImage({
  name,
  load,
  enabled,
  onPress,
}: {
  name: string;
  load: ImageLoad;
  enabled: boolean;
  onPress: (uri: string) => void;
}) {
  const { uri, loading, error, retriable, retry } = load;
  if (uri) return <ImageCell name={name} uri={uri} onPress={() => onPress(uri)} />;
  if (retriable) return <ImagePlaceholder words={t('i18nSession.loadTimeout')} onPress={retry} />;
  // While loading is not enabled and nothing has failed, the plain placeholder is right; without
  // this check a row not yet seen would say that its image is unavailable.
  if (loading || (!enabled && error === null)) return <ImagePlaceholder loading={loading} />;
  return <ImagePlaceholder words={t('i18nSession.imageUnavailable')} />;
}

function FileRefImage({ name, fileId, onPress }: { name: string; fileId: string; onPress: Open }) {
  const { credentials } = useAuth();
  // The key is the file id only once there are credentials.
  const { data: url, loading } = useKeyedLoad(credentials && fileId, (id) =>
    getImageDownloadUrl(id, SERVER_THUMBNAIL_PX),
  );

  if (loading) return <ImagePlaceholder loading />;
  if (!url) return <ImagePlaceholder words={t('i18nSession.failedLoad')} />;
  // A press asks for the address again, this time without the thumbnail size.
  return <ImageCell name={name} uri={url} onPress={() => onPress(url, () => getImageDownloadUrl(fileId))} />;
}
