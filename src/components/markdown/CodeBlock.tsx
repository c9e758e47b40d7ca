/** Code in a reply: highlighted if it is short, and shown in full whatever its length. */
import { use } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { RNText, Text } from '@/components/ui/Text';
import { TextPieces } from '@/components/ui/TextPieces';
import { useHoverReveal } from '@/hooks/useHoverReveal';
import { useLazyModule } from '@/hooks/useLazyModule';
import { Modal } from '@/modal';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { type HighlightToken, highlightCode, syntaxGrammars } from './highlightCode';
import { WrappedCodeContext } from './markdownContext';
import { SidewaysScroll } from './SidewaysScroll';
import { CODE_ROLE } from './textStyle';

type CodeProps = { language?: string; selectable: boolean };

const HIGHLIGHTED_MAX_CHARS = 2000;

export function RenderCodeBlock({ content, language, selectable }: CodeProps & { content: string }) {
  const { hovered, hoverProps, alwaysReveal: isForTouch } = useHoverReveal();
  const isWrapped = use(WrappedCodeContext);
  const code = <SimpleSyntaxHighlighter code={content} language={language} selectable={selectable} />;
  return (
    <View style={styles.panel} {...hoverProps}>
      {!!language && (
        <Text selectable={selectable} style={styles.language}>
          {language}
        </Text>
      )}
      {isWrapped ? (
        <View style={styles.code}>{code}</View>
      ) : (
        <SidewaysScroll content={content} contentContainerStyle={styles.code}>
          {code}
        </SidewaysScroll>
      )}
      {!isForTouch && (
        <PlainPressable
          onPress={() => void copyCode(content)}
          feedback="fill"
          style={[styles.copy, !hovered && styles.concealed]}
        >
          <Text style={styles.copyLabel}>{t('common.copy')}</Text>
        </PlainPressable>
      )}
    </View>
  );
}

async function copyCode(code: string): Promise<void> {
  const isCopied = (await copyTextToClipboard(code)) === 'copied';
  Modal.alert(
    t(isCopied ? 'common.success' : 'common.error'),
    t(isCopied ? 'markdown.codeCopied' : 'markdown.copyFailed'),
    [{ text: t('common.ok'), style: 'cancel' }],
  );
}

/** Highlighted code, without a panel around it. */
export function SimpleSyntaxHighlighter({ code, language, selectable }: CodeProps & { code: string }) {
  const isShort = code.length <= HIGHLIGHTED_MAX_CHARS;
  const canHighlight = useLazyModule(syntaxGrammars, isShort && !!language) !== null;
  if (!isShort) {
    return (
      <View>
        <TextPieces {...CODE_ROLE} text={code} selectable={selectable} style={styles.text} />
      </View>
    );
  }
  return (
    <Text {...CODE_ROLE} selectable={selectable} style={styles.text}>
      {canHighlight ? <CodeRuns runs={highlightCode(code, language)} /> : code}
    </Text>
  );
}

/** Must be inside a text element. */
export function CodeRuns({ runs }: { runs: readonly HighlightToken[] }) {
  return runs.map(({ text, type }, index) =>
    isColored(type) ? (
      <RNText key={index} style={colors[type]}>
        {text}
      </RNText>
    ) : (
      text
    ),
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    marginVertical: ui.space[2],
    overflow: 'hidden',
    borderRadius: ui.space[2],
    backgroundColor: theme.colors.chat.panel,
  },
  language: {
    ...ui.type.caption,
    ...Typography.mono(),
    paddingTop: ui.space[2],
    paddingHorizontal: ui.space[4],
    color: theme.colors.textSecondary,
  },
  code: { padding: ui.space[4] },
  text: { ...ui.type.bodySmall, ...Typography.mono(), color: theme.colors.syntaxDefault },
  copy: {
    position: 'absolute',
    top: ui.space[2],
    right: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  // Shows for the keyboard too.
  concealed: {
    opacity: 0,
    pointerEvents: 'none',
    _web: { '_focus-within': { opacity: 1, pointerEvents: 'auto' } },
  },
  copyLabel: { ...ui.type.caption, color: theme.colors.text },
}));

/** The other types have the text's own colour. */
const colors = StyleSheet.create(({ colors: theme }) => ({
  comment: { color: theme.syntaxComment },
  string: { color: theme.syntaxString },
  keyword: { color: theme.syntaxKeyword },
  number: { color: theme.syntaxNumber },
  boolean: { color: theme.syntaxNumber },
}));

function isColored(type: string): type is 'comment' | 'string' | 'keyword' | 'number' | 'boolean' {
  return ['comment', 'string', 'keyword', 'number', 'boolean'].includes(type);
}
