/** A command as in a small terminal, with its output folded below. */
import { memo } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useGrowingCount } from '@/hooks/useGrowingCount';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { nativeTextChunks } from '@/utils/textChunks';
import { textIn } from '../toolRule';
import { useUnfolded } from '../useUnfolded';
import { countLines, terminalText } from './shellOutput';

const PIECES_AT_ONCE = 5;

type CommandViewProps = {
  command: string;
  stdout?: string | null;
  stderr?: string | null;
  error?: string | null;
  fullWidth?: boolean;
  /** Hides the note about missing output, as while the command runs. */
  hideEmptyOutput?: boolean;
};

export function CommandView({
  command,
  stdout,
  stderr,
  error,
  fullWidth,
  hideEmptyOutput,
}: CommandViewProps) {
  const [times, setTimes] = useUnfolded('output');
  const expanded = times > 0;
  const printed = { stdout: textIn(stdout), stderr: textIn(stderr), error: textIn(error) };
  const count = linesIn(printed.stdout) + linesIn(printed.stderr) + linesIn(printed.error);
  return (
    <View style={[styles.terminal, fullWidth && styles.fullWidth]} testID="command-view">
      <View style={styles.commandRow}>
        <Text style={styles.prompt}>$</Text>
        <Text selectable style={styles.command}>
          {command}
        </Text>
      </View>
      {count > 0 && (
        <PlainPressable
          aria-expanded={expanded}
          onPress={() => setTimes(expanded ? 0 : 1)}
          hitSlop={ui.space[2]}
          pressedStyle={styles.pressed}
          style={styles.toggle}
        >
          <Text style={styles.toggleText}>
            {expanded ? t('tools.terminalOutput.hide') : t('tools.terminalOutput.show', { count })}
          </Text>
        </PlainPressable>
      )}
      {expanded && (
        <>
          {printed.stdout && <Printed text={printed.stdout} style={styles.stdout} />}
          {printed.stderr && <Printed text={printed.stderr} style={styles.stderr} />}
          {printed.error && <Printed text={printed.error} style={styles.error} />}
        </>
      )}
      {count === 0 && !hideEmptyOutput && (
        <Text style={styles.emptyOutput}>{t('tools.fullView.noOutput')}</Text>
      )}
    </View>
  );
}

type PrintedProps = { text: string; style: StyleProp<TextStyle> };

/** A command can print megabytes, which as one text would block the page. So the output comes in pieces. */
function Printed({ text, style }: PrintedProps) {
  const pieces = nativeTextChunks(terminalText(text));
  const drawn = useGrowingCount(pieces.length, PIECES_AT_ONCE);
  const missingLines = pieces.slice(drawn).reduce((lines, piece) => lines + countLines(piece) - 1, 0);
  return (
    <View style={styles.printed}>
      {pieces.slice(0, drawn).map((piece, index) => (
        <Piece
          key={index}
          text={index < pieces.length - 1 ? piece.replace(/\n$/, '') : piece}
          style={style}
        />
      ))}
      {missingLines > 0 && <View style={{ height: missingLines * ui.type.caption.lineHeight }} />}
    </View>
  );
}

/** Memoised: while a command prints, only the last piece grows. */
const Piece = memo(function Piece({ text, style }: PrintedProps) {
  return (
    <Text selectable style={[styles.printedText, style]}>
      {text}
    </Text>
  );
});

const linesIn = (text: string | null) => (text ? countLines(text) : 0);

const styles = StyleSheet.create((theme) => {
  const { terminal } = theme.colors;
  const mono = { ...ui.type.caption, ...Typography.mono() };
  return {
    terminal: {
      alignItems: 'flex-start',
      gap: ui.space[1],
      paddingHorizontal: ui.space[3],
      paddingVertical: ui.space[2],
      borderRadius: ui.space[2],
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: terminal.border,
      backgroundColor: terminal.background,
    },
    fullWidth: { width: '100%' },
    commandRow: { flexDirection: 'row', gap: ui.space[2], maxWidth: '100%' },
    prompt: { ...mono, ...Typography.mono('semiBold'), color: terminal.prompt },
    // A long path must break too, or it would run out of the card.
    command: { ...mono, flexShrink: 1, minWidth: 0, color: terminal.command },
    toggle: { alignSelf: 'flex-start' },
    pressed: { opacity: 0.7 },
    toggleText: { ...ui.type.caption, ...semiBoldText(), color: terminal.outputToggle },
    printed: { maxWidth: '100%' },
    printedText: mono,
    stdout: { color: terminal.stdout },
    stderr: { color: terminal.stderr },
    error: { color: terminal.error },
    emptyOutput: { ...mono, ...Typography.mono('italic'), color: terminal.emptyOutput },
  };
});
