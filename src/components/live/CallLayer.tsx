/** A call's screen: it lies over the whole window, wherever the user is. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { movingPart } from '@/components/ui/layer/movingPart';
import { WindowLayer, type WindowLayerProps } from '@/components/ui/layer/WindowLayer';
import { useOverlayPlacement } from '@/components/ui/occlusion/useOverlayPlacement';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useWindowValue } from '@/hooks/useWindowValue';
import { ui } from '@/theme/sizeTokens';

/** In a lower window the parts of a call's screen stand side by side, since they don't fit one above the other. */
const LOW_WINDOW_MAX_HEIGHT = 620;

/** A phone that lies on its side, or a low window. */
export const useIsLowWindow = () =>
  useWindowValue(({ width, height }) => height < LOW_WINDOW_MAX_HEIGHT && width > height);

export function CallLayer({
  backgroundColor,
  children,
  testID,
  ...layer
}: Pick<WindowLayerProps, 'label' | 'titleId' | 'descriptionId' | 'onRequestClose' | 'children'> & {
  backgroundColor: string;
  testID: string;
}) {
  const { rightInset } = useOverlayPlacement('modal', { space: 'portal' });
  const { top, bottom } = useSafeAreaInsets();
  const isLow = useIsLowWindow();
  const controls = useWindowControlInsets({ atWindowLeft: true, atWindowRight: rightInset === 0 });
  return (
    <WindowLayer {...layer} visible animation="fade">
      <View
        {...movingPart('fade')}
        testID={testID}
        style={[
          styles.screen,
          isLow && styles.lowScreen,
          controls,
          {
            backgroundColor,
            marginRight: rightInset,
            paddingTop: top + ui.space[2],
            paddingBottom: bottom + ui.space[isLow ? 2 : 10],
          },
        ]}
      >
        {children}
      </View>
    </WindowLayer>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center' },
  lowScreen: { flexDirection: 'row', justifyContent: 'center' },
});
