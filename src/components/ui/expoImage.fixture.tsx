/** Replaces `expo-image` in unit tests (see vitest.config.ts), since that package needs a bundler. */
type ImageProps = {
  source?: { uri?: string } | null;
  placeholder?: { thumbhash?: string } | null;
  onLoad?: () => void;
  onError?: () => void;
};

export function Image({ source, placeholder, onLoad, onError }: ImageProps) {
  return [placeholder?.thumbhash, source?.uri].map(
    (src) => src && <img key={src} src={src} alt="" onLoad={onLoad} onError={onError} />,
  );
}
