import { useState } from 'react';

/** These come from the cache when they are drawn again, without a glyph for a moment. */
const shownBefore = new Set<string>();

/**
 * The picture of an icon that has a glyph, too: the glyph stands there until the picture has come. Its host may never
 * answer, and then tells of no error either.
 */
export function useIconPicture(url: string | null | undefined) {
  const [loadedUrl, setLoadedUrl] = useState<string>();
  const [failedUrl, setFailedUrl] = useState<string>();
  const picture = url && url !== failedUrl ? url : null;
  return {
    /** Draw it unseen until `isThere`. */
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
