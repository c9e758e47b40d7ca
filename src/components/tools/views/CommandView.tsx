/** A command as in a small terminal, with its output folded below. */
import { useState } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { textIn } from '../toolRule';
import { countLines, terminalTail } from './shellOutput';

/** A command can print megabytes, which as one text would block the page. */
const FIRST_SHOWN_CHARS = 20_000;
const SHOWN_GROWTH = 4;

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
  const [expanded, setExpanded] = useState(false);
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
          onPress={() => setExpanded(!expanded)}
          hitSlop={ui.space[2]}
          style={styles.toggle}
        >
          <Text style={styles.toggleText}>
            {expanded ? t('tools.terminalOutput.hide') : t('tools.terminalOutput.show', { count })}
          </Text>
        </PlainPressable>
      )}
      {expanded && (
        <>
          <Printed text={printed.stdout} style={styles.stdout} />
          <Printed text={printed.stderr} style={styles.stderr} />
          <Printed text={printed.error} style={styles.error} />
        </>
      )}
      {count === 0 && !hideEmptyOutput && (
        <Text style={styles.emptyOutput}>{t('tools.fullView.noOutput')}</Text>
      )}
    </View>
  );
}

/** Shows the end of a long output first, which has the outcome and the latest lines. */
function Printed({ text, style }: { text: string | null; style: StyleProp<TextStyle> }) {
  const [shownChars, setShownChars] = useState(FIRST_SHOWN_CHARS);
  if (!text) return null;
  const hiddenChars = text.length - shownChars;
  return (
    <>
      {hiddenChars > 0 && (
        <PlainPressable onPress={() => setShownChars(shownChars * SHOWN_GROWTH)} style={styles.toggle}>
          <Text style={styles.toggleText}>{t('toolView.showMore', { count: hiddenChars })}</Text>
        </PlainPressable>
      )}
      <Text selectable style={[styles.printed, style]}>
        {terminalTail(text, shownChars)}
      </Text>
    </>
  );
}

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
    command: { ...mono, flexShrink: 1, color: terminal.command },
    toggle: { alignSelf: 'flex-start' },
    toggleText: { ...ui.type.caption, ...semiBoldText(), color: terminal.outputToggle },
    printed: { ...mono, maxWidth: '100%' },
    stdout: { color: terminal.stdout },
    stderr: { color: terminal.stderr },
    error: { color: terminal.error },
    emptyOutput: { ...mono, ...Typography.mono('italic'), color: terminal.emptyOutput },
  };
});
