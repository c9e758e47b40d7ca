/** The field in which a secret is typed, with what becomes of it. */
import { type Ref, useEffect, useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { isFirstAfterSecret } from '@/attention/nextSecret';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { focusTargets } from '@/attention/secretNotices';
import type { SecretPrompt } from '@/attention/secretPrompt';
import type { SecretPromptCardState, SecretPromptRun } from '@/attention/secretPromptRun';
import { Button } from '@/components/ui/Button';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestHeading } from '@/components/ui/request/RequestHeading';
import { SecretField } from '@/components/ui/SecretField';
import { Text } from '@/components/ui/Text';
import { expectsKeys } from '@/hooks/useFocusVisible';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { type TextKey, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

export type SecretPromptPartProps = {
  prompt: SecretPrompt;
  run: SecretPromptRun;
  state: SecretPromptCardState;
};

export function SecretPromptForm({ prompt, run, state }: SecretPromptPartProps) {
  const { label, purpose, sink, name } = prompt;
  const { busy, error } = state;
  const machineName = useOtherMachineName(prompt.machineId ?? undefined);
  const lifetime =
    sink === 'vault' ? t('i18nLive.vaultLifetime', { name: name ?? label }) : t('i18nLive.oneTimeHint');
  return (
    <>
      <RequestHeading icon="key-outline" busy={busy}>
        <Text style={dockStyles.title}>{revealHidden(t('i18nLive.inputNeeded', { label }))}</Text>
        {purpose !== '' && (
          <Text numberOfLines={2} style={dockStyles.hint} testID="secret-prompt-purpose">
            {revealHidden(purpose)}
          </Text>
        )}
        {machineName && <Text style={dockStyles.hint}>{machineName}</Text>}
      </RequestHeading>
      <ValueField prompt={prompt} run={run} state={state} />
      <View style={styles.hints}>
        <Text style={styles.hint} testID={`secret-prompt-lifetime-${sink}`}>
          {revealHidden(lifetime)}
        </Text>
        <Text style={styles.hint}>{t('i18nLive.secretExplanation')}</Text>
      </View>
      <SecretPromptError error={error} />
      <AnswerRow>
        <Button
          label={t('i18nLive.decline')}
          variant="destructive"
          size="compact"
          disabled={busy}
          onPress={() => void run.decline()}
          testID="secret-prompt-decline"
        />
        <SendValue run={run} state={state} label="i18nLive.confirm" />
      </AnswerRow>
    </>
  );
}

/** The form for a card that already says what the code is for, and offers to decline. */
export function InlineSecretForm({ prompt, run, state }: SecretPromptPartProps) {
  return (
    <>
      <View style={styles.row}>
        <ValueField prompt={prompt} run={run} state={state} isOneTimeCode />
        <SendValue run={run} state={state} label="i18nLive.submit" />
      </View>
      <Text style={styles.hint} testID={`secret-prompt-lifetime-${prompt.sink}`}>
        {t('i18nLive.sealedHint')}
      </Text>
      <SecretPromptError error={state.error} />
    </>
  );
}

export function SecretPromptError({ error }: Pick<SecretPromptCardState, 'error'>) {
  return (
    <AnswerFailure text={error && failureWords(error)} color="warningCritical" testID="secret-prompt-error" />
  );
}

function ValueField({
  prompt,
  run,
  state: { value, busy },
  isOneTimeCode = false,
}: SecretPromptPartProps & { isOneTimeCode?: boolean }) {
  return (
    <SecretField
      ref={useRequestedFocus(prompt)}
      value={value}
      onChangeText={(text) => run.state.setState({ value: text })}
      onSubmitEditing={() => void run.submit()}
      placeholder={revealHidden(prompt.label)}
      editable={!busy}
      {...(isOneTimeCode && { textContentType: 'oneTimeCode', autoComplete: 'one-time-code' })}
      containerStyle={[styles.field, isOneTimeCode && styles.grow]}
      testID="secret-prompt-input"
    />
  );
}

function SendValue({
  run,
  state: { busy, value },
  label,
}: Omit<SecretPromptPartProps, 'prompt'> & { label: TextKey }) {
  return (
    <Button
      label={t(busy ? 'i18nLive.busy' : label)}
      size="compact"
      disabled={busy || !value}
      onPress={() => void run.submit()}
      testID="secret-prompt-submit"
    />
  );
}

/** Focuses the field when a notice, a notification or the answer to another secret has led here. */
function useRequestedFocus(prompt: SecretPrompt): Ref<TextInput> {
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (!isFirstAfterSecret(prompt) || !expectsKeys()) return;
    // By now, the user may type elsewhere.
    if (!document.activeElement?.matches('input, textarea')) field.current?.focus();
  }, [prompt]);
  const pending = useStore(secretAttentionStore, ({ pendingFocus }) => pendingFocus);
  useEffect(() => {
    if (!focusTargets(pending, prompt, Date.now())) return;
    secretAttentionStore.getState().consumeFocus();
    setTimeout(() => field.current?.focus());
  }, [pending, prompt]);
  return field;
}

const styles = StyleSheet.create((theme) => ({
  hints: { gap: ui.space[1] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  field: { backgroundColor: theme.colors.surface },
  grow: { flex: 1, width: 'auto' },
}));
