/** Formulas: on lines of their own, and within a line. */
import { ScrollView, type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { RNText, Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { MathSvg } from './MathSvg';
import { colorOf, fontSizeOf, lineHeightOf } from './textStyle';

/** `raw` is the source as it was written, for a formula that can't be typeset. */
type FormulaProps = { tex: string; raw: string };

const LINE_HEIGHT_SHARE = 1.4;
/** How much of the font size is below the baseline. */
const DESCENT_SHARE = 0.25;

export function RenderMathBlock({ tex, raw, selectable }: FormulaProps & { selectable: boolean }) {
  const { colors } = useUnistyles().theme;
  const source = (
    <Text selectable={selectable} style={styles.source}>
      {raw}
    </Text>
  );
  return (
    <ScrollView horizontal nestedScrollEnabled style={styles.block} contentContainerStyle={styles.content}>
      <MathSvg
        tex={tex}
        display
        fontSize={ui.type.chat.fontSize}
        color={colors.text}
        waiting={source}
        fallback={
          <View testID="markdown-math-error" style={[styles.failed, styles.failedBlock]}>
            {source}
          </View>
        }
        testID="markdown-math-block"
      />
    </ScrollView>
  );
}

/** Always in the small form that fits a line, even if the source is a display formula. */
export function InlineMath({
  tex,
  raw,
  baseStyle,
}: FormulaProps & { display: boolean; baseStyle?: StyleProp<TextStyle> }) {
  const { colors } = useUnistyles().theme;
  const fontSize = fontSizeOf(baseStyle, ui.type.chat.fontSize);
  const lineHeight = lineHeightOf(baseStyle, fontSize * LINE_HEIGHT_SHARE);
  const belowLine = Math.round((lineHeight - fontSize) / 2 + fontSize * DESCENT_SHARE);
  return (
    <MathSvg
      tex={tex}
      display={false}
      fontSize={fontSize}
      color={colorOf(baseStyle, colors.text)}
      waiting={raw}
      fallback={
        <View testID="markdown-math-error" style={[styles.failed, styles.failedInline(belowLine)]}>
          <RNText style={[baseStyle, styles.withoutMargins]}>{raw}</RNText>
        </View>
      }
      testID="markdown-math-inline"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  block: { flexGrow: 0, marginVertical: ui.space[2] },
  content: { alignItems: 'center', padding: ui.space[1] },
  source: { ...ui.type.code, ...Typography.mono(), color: theme.colors.text },
  failed: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.textDestructive,
    borderRadius: ui.space[1],
  },
  failedBlock: { padding: ui.space[2] },
  failedInline: (belowLine: number) => ({
    paddingHorizontal: ui.space[1],
    // A phone puts the box on the baseline; a browser aligns the text in it with the text around it.
    transform: [{ translateY: belowLine }],
    _web: { transform: 'none' },
  }),
  withoutMargins: { marginTop: 0, marginBottom: 0, marginVertical: 0 },
}));
