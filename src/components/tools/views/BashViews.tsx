/** A shell call: inside its card with the running command's standard input, and on a screen of its own. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { SidewaysScroll } from '@/components/markdown/SidewaysScroll';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { Text } from '@/components/ui/Text';
import { sessionRespondToElicitation } from '@/sync/ops/interactions';
import { editOf, keepEdit } from '@/sync/submissions/transcriptEdits';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';
import { ToolSectionView } from '../ToolPieces';
import { inputOf, textIn } from '../toolRule';
import { hasToolValue, stringifyToolCommand, toolValueText } from '../toolText';
import type { ToolViewProps } from '../toolViewTypes';
import { CommandView } from './CommandView';
import { getTerminalInteraction, shellResultOutput, type TerminalInteraction } from './shellOutput';

export function BashView({ tool, sessionId }: ToolViewProps) {
  const input = inputOf(tool);
  const output = shellResultOutput(tool);
  const streamed = { stdout: textIn(input.stdout), stderr: textIn(input.stderr) };
  const interaction = tool.state === 'running' ? getTerminalInteraction(input.terminalInteraction) : null;
  return (
    <>
      <ToolSectionView>
        <CommandView
          command={commandOf(tool)}
          stdout={output?.stdout ?? streamed.stdout}
          stderr={output?.stderr ?? streamed.stderr}
          error={output?.error}
          hideEmptyOutput={!output && !streamed.stdout && !streamed.stderr}
        />
      </ToolSectionView>
      {interaction && (
        <ToolSectionView title={t('tools.stdin')}>
          <StandardInput sessionId={sessionId} callId={tool.callId} interaction={interaction} />
        </ToolSectionView>
      )}
    </>
  );
}

type StandardInputProps = { sessionId?: string; callId?: string; interaction: TerminalInteraction };
type TypedInput = { question: string; text: string; sending?: boolean; failure?: string };

/**
 * The typed text belongs to one prompt of the command. A send that ends late must not change the text for the next
 * prompt.
 */
function StandardInput({ sessionId = '', callId, interaction }: StandardInputProps) {
  const { prompt, placeholder, requestId } = interaction;
  const question = JSON.stringify([callId, requestId, prompt]);
  const [entry, setEntry] = useState<TypedInput>(() => ({
    question,
    text: editOf(sessionId, question)?.text ?? '',
  }));
  // A second press can arrive before the next render.
  const answering = useRef<string | null>(null);
  const { text, sending = false, failure } = entry.question === question ? entry : { text: '' };
  const editable = !!sessionId && !!callId && !sending;

  const send = async () => {
    if (!sessionId || !callId || answering.current === question) return;
    answering.current = question;
    setEntry({ question, text, sending: true });
    const left = await sessionRespondToElicitation(sessionId, requestId ?? callId, {
      action: 'accept',
      content: { text },
    }).then(
      () => {
        keepEdit(sessionId, question, null);
        return { question, text: '' };
      },
      // The text stays, to be sent again.
      (error: unknown) => ({ question, text, failure: answerFailureText(error) }),
    );
    if (answering.current === question) answering.current = null;
    setEntry((now) => (now.sending && now.question === question ? left : now));
  };

  return (
    <View style={styles.form}>
      {!!prompt && <Text style={styles.prompt}>{prompt}</Text>}
      <TextField
        value={text}
        onChangeText={(typed) => {
          keepEdit(sessionId, question, { text: typed });
          setEntry({ question, text: typed });
        }}
        editable={editable}
        placeholder={placeholder ?? t('tools.stdinPlaceholder')}
        autoCorrect={false}
        autoCapitalize="none"
        blurOnSubmit={false}
        onSubmitEditing={send}
        containerStyle={!editable && styles.inactive}
        testID="stdin-input"
      />
      <AnswerFailure text={failure} testID="answer-failure" />
      <Button
        size="compact"
        label={t('tools.send')}
        loading={sending}
        disabled={!editable || !text}
        onPress={send}
        style={styles.send}
        testID="stdin-send"
      />
    </View>
  );
}

export function BashViewFull({ tool }: ToolViewProps) {
  const { state, result, permission } = tool;
  // Within the conversation, the card around the view shows an error that is no text.
  const isOtherError = state === 'error' && hasToolValue(result) && typeof result !== 'string';
  const command = commandOf(tool);
  const output = isOtherError ? { error: toolValueText(result) } : shellResultOutput(tool);
  const view = <CommandView {...output} command={command} fullWidth hideEmptyOutput={result === undefined} />;
  return (
    <View style={styles.full}>
      {permission?.status === 'pending' ? (
        // Nobody scrolls to what they don't expect, so the command wraps.
        view
      ) : (
        <SidewaysScroll content={command} contentContainerStyle={styles.fullWidth}>
          {view}
        </SidewaysScroll>
      )}
    </View>
  );
}

/** The command line as it is, or joined as in a permission request when it comes as a list of arguments. */
function commandOf(tool: ToolViewProps['tool']): string {
  const { command, cmd } = inputOf(tool);
  const text = [command, cmd].find((line) => typeof line === 'string');
  return revealHidden(text ?? stringifyToolCommand(command) ?? stringifyToolCommand(cmd) ?? '');
}

const styles = StyleSheet.create((theme) => ({
  form: { gap: ui.space[2] },
  prompt: { ...ui.type.label, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
  inactive: { opacity: 0.6 },
  send: { alignSelf: 'flex-end' },
  full: { paddingTop: ui.space[8], paddingBottom: 2 * ui.space[8] },
  fullWidth: { flexGrow: 1 },
}));
