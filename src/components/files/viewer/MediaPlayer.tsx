/** Plays video or audio with the browser's own controls. It fills its parent. */
export type MediaPlayerProps = {
  kind: 'video' | 'audio';
  uri: string;
  /** The accessible name. */
  title: string;
  onError: (message: string) => void;
};

const FILL = { width: '100%', height: '100%', background: '#000' } as const;
const CENTERED = { width: 'calc(100% - 48px)', height: 54, margin: 'auto' } as const;

export function MediaPlayer({ kind, uri, title, onError }: MediaPlayerProps) {
  const Player = kind;
  return (
    <Player
      src={uri}
      controls
      playsInline
      preload="metadata"
      aria-label={title}
      data-testid="file-player"
      onError={({ currentTarget }) => onError(currentTarget.error?.message || 'unknown')}
      style={kind === 'video' ? FILL : CENTERED}
    />
  );
}
