import { View } from 'react-native';
import { BlockError, BlockSkeleton, UnfinishedBlock } from '../pieces/BlockNotice';
import { pieceStyles } from '../pieces/pieceStyles';

/** This text is the same in every language. */
const CANNOT_BE_SHOWN = 'A2UI 界面无法显示：';

type A2uiFallbackProps = { source: string; error?: string; streaming?: boolean };

/** Replaces a surface that is still being written, or that can't be rendered. */
export function A2uiFallback({ source, error = '', streaming = false }: A2uiFallbackProps) {
  return (
    <View style={pieceStyles.panel}>
      {streaming ? (
        <UnfinishedBlock source={source}>
          <BlockSkeleton bars={[0.38, 0.88, 0.64]} />
        </UnfinishedBlock>
      ) : (
        <BlockError message={CANNOT_BE_SHOWN + error} source={source} />
      )}
    </View>
  );
}
