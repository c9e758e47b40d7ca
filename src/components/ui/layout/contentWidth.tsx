/** The width of the region that contains a screen, with the resulting density and side gutter. */
import { createContext, type ReactNode, use, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useWindowValue } from '@/hooks/useWindowValue';
import { ui } from '@/theme/sizeTokens';
import { type Density, densityForWidth, measuredWidth } from './layoutMetrics';

export type ContentWidthValue = {
  width: number;
  density: Density;
  gutter: number;
  isCompact: boolean;
  isWide: boolean;
  /** Whether the width is the window's, because the region's own is neither measured nor given. */
  isEstimate: boolean;
};

export const CONTENT_GUTTER: Record<Density, number> = {
  compact: ui.space[3],
  regular: ui.space[4],
  wide: ui.space[6],
};

const ContentWidth = createContext<ContentWidthValue | null>(null);

export function useContentWidth(): ContentWidthValue {
  const given = use(ContentWidth);
  const windowWidth = useWindowValue((window) => (given ? 0 : window.width));
  return given ?? contentWidthValue(windowWidth, true);
}

/** Measures its width and provides it to the screens inside. */
export function ContentWidthProvider({
  children,
  style,
  testID,
}: {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}) {
  const [measured, setMeasured] = useState<number | null>(null);
  const windowWidth = useWindowValue((window) => (measured === null ? window.width : 0));
  return (
    <ContentWidth value={contentWidthValue(measured ?? windowWidth, measured === null)}>
      <View
        testID={testID}
        style={[styles.region, style]}
        onLayout={({ nativeEvent }) =>
          setMeasured((current) => measuredWidth(current, nativeEvent.layout.width))
        }
      >
        {children}
      </View>
    </ContentWidth>
  );
}

/** Provides a width that is known without measuring. */
export function ContentWidthOverride({ width, children }: { width: number; children: ReactNode }) {
  return <ContentWidth value={contentWidthValue(width, false)}>{children}</ContentWidth>;
}

function contentWidthValue(width: number, isEstimate: boolean): ContentWidthValue {
  const density = densityForWidth(width);
  return {
    width,
    density,
    gutter: CONTENT_GUTTER[density],
    isCompact: density === 'compact',
    isWide: density === 'wide',
    isEstimate,
  };
}

const styles = StyleSheet.create({
  region: { flex: 1, minWidth: 0 },
});
