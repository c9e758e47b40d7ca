/** The platform's image view, filling its parent. A browser's own element decodes aside and keeps its own cache. */
export type PictureFit = 'cover' | 'contain' | 'fill' | 'none';

export type PictureProps = {
  uri: string;
  fit: PictureFit;
  /** Keeps all its pixels, also where it is drawn small at first. */
  zoomable?: boolean;
  /** Told once the image is there, in its own pixels. */
  onSize?: (size: { width: number; height: number }) => void;
  onError: () => void;
};

/** It takes no touches: a phone's browser would open its own menu over the app's. */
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
