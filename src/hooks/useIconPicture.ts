import { useState } from 'react';

/** Pictures that were shown before come from the cache, and need no glyph meanwhile. */
const shownBefore = new Set<string>();

/**
 * The picture of an icon that also has a glyph, which shows until the picture has loaded. If the picture's host never
 * answers, no error is reported either.
 */
export function useIconPicture(url: string | null | undefined) {
  const [loadedUrl, setLoadedUrl] = useState<string>();
  const [failedUrl, setFailedUrl] = useState<string>();
  const picture = url && url !== failedUrl ? url : null;
  return {
    /** Render it invisibly until `isThere`. */
    picture,
    isThere: !!picture && (picture === loadedUrl || picture.startsWith('data:') || shownBefore.has(picture)),
    onLoad: () => {
      if (!picture) return;
      shownBefore.add(picture);
      setLoadedUrl(picture);
    },
    onError: () => setFailedUrl(picture ?? undefined),
  };
}
