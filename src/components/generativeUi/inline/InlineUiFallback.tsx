import { BlockError, BlockSkeleton, UnfinishedBlock } from '../pieces/BlockNotice';

/** This text is the same in every language. */
const CANNOT_BE_SHOWN = '界面无法显示：';

type FallbackProps = { source: string; error?: string; streaming?: boolean };

/** Replaces a panel that is still being written, or that is invalid. */
export function Fallback({ source, error = '', streaming = false }: FallbackProps) {
  return streaming ? (
    <UnfinishedBlock source={source}>
      <BlockSkeleton bars={[0.4, 0.85, 0.65]} />
    </UnfinishedBlock>
  ) : (
    <BlockError message={CANNOT_BE_SHOWN + error} source={source} />
  );
}
