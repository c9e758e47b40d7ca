/** The centred column of pages and headers. */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { ui } from '@/theme/sizeTokens';
import { isFramelessTopBar } from '../window/hostWindow';
import { useContentWidth } from './contentWidth';

export const layout = { maxWidth: ui.content.reading } as const;

export const CONTENT_COLUMN_MAX_WIDTH = {
  reading: ui.content.reading,
  wide: ui.content.wide,
  full: Number.POSITIVE_INFINITY,
} as const;

export type ContentColumnVariant = keyof typeof CONTENT_COLUMN_MAX_WIDTH;

export function contentColumnStyle(variant: ContentColumnVariant = 'reading'): ViewStyle {
  const maxWidth = CONTENT_COLUMN_MAX_WIDTH[variant];
  return {
    width: '100%',
    alignSelf: 'center',
    minWidth: 0,
    ...(Number.isFinite(maxWidth) && { maxWidth }),
  };
}

/** A top bar that serves as the window's title bar spans the whole width. */
export function headerColumnStyle(): ViewStyle {
  return contentColumnStyle(isFramelessTopBar() ? 'full' : 'reading');
}

export function ContentColumn({
  children,
  variant = 'reading',
  padded = true,
  fill = false,
  style,
  testID,
}: {
  children: ReactNode;
  variant?: ContentColumnVariant;
  padded?: boolean;
  fill?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}) {
  const { gutter } = useContentWidth();
  return (
    <View
      testID={testID}
      style={[
        contentColumnStyle(variant),
        fill && { flex: 1 },
        padded && { paddingHorizontal: gutter },
        style,
      ]}
    >
      {children}
    </View>
  );
}
