/** The runs of a text: their styles, links and formulas. */
import { use } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { RNText } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { LinkRun } from './LinkRun';
import { InlineMath } from './MathBlocks';
import { MarkdownViewContext } from './markdownContext';
import type { MarkdownSpan } from './markdownModel';
import { CODE_ROLE } from './textStyle';

type RenderSpansProps = { spans: readonly MarkdownSpan[]; baseStyle?: StyleProp<TextStyle> };

/** Renders spans as the runs of one text element, which the caller provides. */
export function RenderSpans({ spans, baseStyle }: RenderSpansProps) {
  const { onDocumentLink, sessionId } = use(MarkdownViewContext);
  return spans.map((span, index) => {
    const { text, styles, url, math } = span;
    if (math) return <InlineMath key={index} {...math} raw={text} baseStyle={baseStyle} />;
    const style = styles.map((name) => spanStyles[name]);
    if (url !== null) {
      return (
        <LinkRun
          key={index}
          url={url}
          text={text}
          sessionId={sessionId}
          onOpen={onDocumentLink}
          isCode={styles.includes('code')}
          style={style}
        />
      );
    }
    if (styles.length === 0) return text;
    return (
      <RNText key={index} {...(styles.includes('code') && CODE_ROLE)} style={style}>
        {text}
      </RNText>
    );
  });
}

const spanStyles = StyleSheet.create((theme) => ({
  italic: { ...Typography.default('italic'), fontStyle: 'italic', color: theme.colors.text },
  bold: { ...semiBoldText(), color: theme.colors.text },
  semibold: { ...semiBoldText(), color: theme.colors.text },
  strikethrough: { textDecorationLine: 'line-through' },
  code: {
    ...Typography.mono(),
    fontSize: ui.type.body.fontSize,
    color: theme.colors.text,
    backgroundColor: theme.colors.chat.panel,
  },
}));
