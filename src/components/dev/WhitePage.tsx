/** Sample pages that look the same in every theme, black on white. */
import { type ReactNode, useSyncExternalStore } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { layout } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { type FontStyle, onThemeFontsChange, semiBoldText, Typography, themeFonts } from '@/theme/typography';

export function WhitePage({ children, testID }: { children: ReactNode; testID: string }) {
  const paddingBottom = useListEndInset() + ui.space[8];
  return (
    <ScreenScroll
      keyboard
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom }]}
      testID={testID}
    >
      {children}
    </ScreenScroll>
  );
}

export function WhiteSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <FaceText face={semiBoldText} style={styles.title}>
        {title}
      </FaceText>
      {children}
    </View>
  );
}

type FaceTextProps = { face?: () => FontStyle; style?: StyleProp<TextStyle>; children: ReactNode };

/** Black text in one of the theme's fonts. It updates when the user chooses another font. */
export function FaceText({ face = Typography.default, style, children }: FaceTextProps) {
  // The compiler would memoise the fonts of the first render.
  'use no memo';
  useSyncExternalStore(onThemeFontsChange, themeFonts, themeFonts);
  return <Text style={[styles.text, face(), style]}>{children}</Text>;
}

/** Code on a grey panel. */
export function CodePanel({ code }: { code: string }) {
  return (
    <View style={styles.panel}>
      <FaceText face={Typography.mono} style={styles.code}>
        {code}
      </FaceText>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: '#FFFFFF' },
  content: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    padding: ui.space[5],
    gap: ui.space[8],
  },
  section: { gap: ui.space[3] },
  title: ui.type.title,
  text: { color: '#000000' },
  panel: { padding: ui.space[4], borderRadius: ui.radius.control, backgroundColor: '#F2F2F7' },
  code: { fontSize: 12, lineHeight: 18 },
});
