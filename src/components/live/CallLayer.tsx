/** A call's screen: it lies over the whole window, wherever the user is. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { movingPart } from '@/components/ui/layer/movingPart';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { useOverlayPlacement } from '@/components/ui/occlusion/useOverlayPlacement';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { ui } from '@/theme/sizeTokens';

export function CallLayer({
  backgroundColor,
  titleId,
  onRequestClose,
  children,
  testID,
}: {
  backgroundColor: string;
  /** Of the text inside that says who is on the line. */
  titleId: string;
  onRequestClose: () => void;
  children: ReactNode;
  testID: string;
}) {
  const { rightInset } = useOverlayPlacement('modal', { space: 'portal' });
  const { top, bottom } = useSafeAreaInsets();
  const controls = useWindowControlInsets({ atWindowLeft: true, atWindowRight: rightInset === 0 });
  return (
    <WindowLayer visible aboveDialogs animation="fade" titleId={titleId} onRequestClose={onRequestClose}>
      <View
        {...movingPart('fade')}
        testID={testID}
        style={[
          styles.screen,
          controls,
          {
            backgroundColor,
            marginRight: rightInset,
            paddingTop: top + ui.space[2],
            paddingBottom: bottom + ui.space[10],
          },
        ]}
      >
        {children}
      </View>
    </WindowLayer>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, alignItems: 'center' } });
