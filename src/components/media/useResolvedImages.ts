/** Loads an image while a component shows it. A cached image appears in the first frame. */
import { useEffect, useEffectEvent, useState } from 'react';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { type AttachmentVariant, onAttachmentTransportRecovered } from '@/sync/files/attachmentReads';
import { FILE_STREAM_CAPABILITY } from '@/sync/socket/daemonCapabilities';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import {
  attachmentSource,
  type ImageSource,
  ImageTimeoutError,
  resolveImage,
  sessionFileSource,
} from './imageSources';
import { getCachedResolvedImage } from './resolvedImageCache';
import { immediateImageUri, type ToolResultImage } from './toolResultImages';

export type ImageLoad = {
  uri: string | null;
  loading: boolean;
  error: string | null;
  /** True after a timeout. The image is loaded again when the connection recovers. */
  retriable: boolean;
  retry: () => void;
};

/**
 * The result of one attempt to load an image. Without an address or a failure, the account has signed out meanwhile.
 */
type Outcome = { key: string; attempt: number; uri?: string; failure?: unknown };

export function useResolvedImagePath(
  path: string | undefined,
  sessionId: string | undefined,
  { enabled = true, variant = 'full' }: { enabled?: boolean; variant?: AttachmentVariant } = {},
): ImageLoad {
  const source = path && sessionId ? sessionFileSource(path, sessionId, variant) : null;
  const image = useImageLoad(source, sessionId, enabled);
  // After the app's start, the stored transcript renders before its machine has reported that it can send files.
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId ?? '')?.metadata?.machineId);
  const sendsFiles = useDaemonSupports(machineId, FILE_STREAM_CAPABILITY);
  const retryIfFailed = useEffectEvent(() => {
    if (image.error !== null) image.retry();
  });
  useEffect(() => {
    if (sendsFiles) retryIfFailed();
  }, [sendsFiles]);
  return path && !sessionId ? { ...image, error: t('i18nFinal.imageSessionMissing') } : image;
}

export function useResolvedAttachment(
  objectId: string | undefined,
  messageId: string | undefined,
  sessionId: string | undefined,
  variant: AttachmentVariant = 'thumb',
  { enabled = true } = {},
): ImageLoad {
  const source =
    objectId && messageId && sessionId ? attachmentSource(objectId, messageId, sessionId, variant) : null;
  const image = useImageLoad(source, sessionId, enabled);
  return objectId && !source ? { ...image, error: t('i18nFinal.imageMessageMissing') } : image;
}

export function useToolResultImageUri(
  image: ToolResultImage | null,
  sessionId: string | undefined,
): Pick<ImageLoad, 'uri' | 'loading' | 'error'> {
  const immediate = image && immediateImageUri(image);
  const file = useResolvedImagePath(immediate ? undefined : image?.image_path, sessionId);
  return immediate ? { uri: immediate, loading: false, error: null } : file;
}

function useImageLoad(
  source: ImageSource | null,
  sessionId: string | undefined,
  enabled: boolean,
): ImageLoad {
  // The compiler would memoise that the image wasn't in the cache, although another view may have loaded it since.
  'use no memo';
  const key = source?.key;
  const [attempt, setAttempt] = useState(0);
  const [settled, settle] = useState<Outcome | null>(null);
  const outcome = settled?.key === key && settled?.attempt === attempt ? settled : null;
  const resolve = useEffectEvent(async (signal: AbortSignal) =>
    source ? resolveImage(source, signal) : undefined,
  );

  useEffect(() => {
    if (!key || !enabled) return;
    const load = new AbortController();
    const finish = (result: Pick<Outcome, 'uri' | 'failure'>) => {
      if (!load.signal.aborted) settle({ key, attempt, ...result });
      end();
    };
    const stopWatching = onFileCacheScopeInvalidation(() => finish({}));
    const end = () => {
      load.abort();
      stopWatching();
    };
    resolve(load.signal).then(
      (uri) => finish({ uri }),
      (failure: unknown) => finish({ failure }),
    );
    return end;
  }, [key, attempt, enabled]);

  const retriable = outcome?.failure instanceof ImageTimeoutError;
  useEffect(
    () => (retriable ? onAttachmentTransportRecovered(() => setAttempt((count) => count + 1)) : undefined),
    [retriable],
  );
  const retry = () => setAttempt(attempt + 1);
  useMachineReturn(outcome?.failure === undefined ? null : sessionId, retry);

  const uri = (outcome ? outcome.uri : key && getCachedResolvedImage(key)) || null;
  return {
    uri,
    loading: Boolean(key) && enabled && !outcome && !uri,
    error: outcome?.failure === undefined ? null : failureWords(outcome.failure),
    retriable,
    retry,
  };
}
