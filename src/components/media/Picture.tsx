/**
 * The platform's image view, which fills its parent. In browsers it is an `img` element, which decodes in the
 * background and has its own cache.
 */
export type PictureFit = 'cover' | 'contain' | 'fill' | 'none';

export type PictureProps = {
  uri: string;
  fit: PictureFit;
  /** Keeps the full resolution, even while the picture is drawn small. */
  zoomable?: boolean;
  /** Called once the image has loaded, with its size in pixels. */
  onSize?: (size: { width: number; height: number }) => void;
  onError: () => void;
};

/** The image ignores touches, for which a phone's browser would open its own menu on top of the app's. */
const FILLING = { position: 'absolute', width: '100%', height: '100%', pointerEvents: 'none' } as const;

export function Picture({ uri, fit, onSize, onError }: PictureProps) {
  return (
    <img
      src={uri}
      alt=""
      decoding="async"
      draggable={false}
      onLoad={({ currentTarget }) =>
        onSize?.({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight })
      }
      onError={onError}
      style={{ ...FILLING, objectFit: fit }}
    />
  );
}
