/** Answers one secret that an agent asks for. The value leaves this device only sealed to the machine. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useStore } from 'zustand';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { dropHandledPrompt } from '@/attention/secretPromptOperations';
import { createSecretPromptRun } from '@/attention/secretPromptRun';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { onDemand } from '@/components/ui/onDemand';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { VAULT_PLUGIN_ID } from '@/sync/ops/profileCredentials';
import { type TextKey, t } from '@/text';
import { nowOf } from '@/utils/otherClocks';
import { useDropHandled } from '../useDropHandled';
import { InlineSecretForm, SecretPromptForm } from './SecretPromptForm';
import { SecretPromptPreflightPanel } from './SecretPromptPreflightPanel';

const SecureInputPrompt = onDemand(async () => (await import('./SecureInputPrompt')).SecureInputPrompt);

type SecretPromptCardProps = {
  prompt: SecretPrompt;
  /** For a card that already explains the request. */
  inline?: boolean;
};

/** Leaves the user a moment to read that the time is over. */
const PRUNE_AFTER_MS = 250;
/** Browsers and phones fire a timer at once if its delay needs more than 31 bits. */
const TIMER_MAX_MS = 2_147_483_000;

/** Remounts for each request, so that nothing typed for one can reach another. */
export function SecretPromptCard(props: SecretPromptCardProps) {
  const { id, machineId, sessionId, sink, name, durableRequest } = props.prompt;
  return <Card key={JSON.stringify([id, machineId, sessionId, sink, name, durableRequest])} {...props} />;
}

function Card({ prompt, inline = false }: SecretPromptCardProps) {
  const [run] = useState(() => createSecretPromptRun(prompt));
  useEffect(() => run.open(), [run]);
  usePruning(prompt);
  const state = useStore(run.state);
  const { phase, vaultRequest } = state;
  const { machineId } = prompt;
  useDropHandled(phase === 'processed', () => dropHandledPrompt(prompt.id));
  const frame = [dockStyles.body, !inline && dockStyles.embedded];
  const parts = { prompt, run, state };

  if (phase === 'submitted' || phase === 'processed') {
    const isSubmitted = phase === 'submitted';
    const [title, hint]: [TextKey, TextKey] = isSubmitted
      ? ['i18nLive.submitted', 'i18nLive.submittedHint']
      : ['i18nLive.requestDone', 'i18nLive.secretDoneHint'];
    return (
      <View style={frame} testID={isSubmitted ? 'secret-prompt-submitted' : 'secret-prompt-completed'}>
        <Text style={dockStyles.title}>{t(title)}</Text>
        <Text style={dockStyles.hint}>{t(hint)}</Text>
      </View>
    );
  }
  if (phase === 'ready') {
    const Form = inline ? InlineSecretForm : SecretPromptForm;
    return (
      <View style={frame} testID={inline ? undefined : 'secret-prompt-card'}>
        <Form {...parts} />
      </View>
    );
  }
  return (
    <View style={frame} testID="secret-prompt-preflight">
      <SecretPromptPreflightPanel {...parts} />
      {machineId && (
        <SecureInputPrompt
          request={vaultRequest}
          machineId={machineId}
          pluginId={VAULT_PLUGIN_ID}
          onClose={() => run.state.setState({ vaultRequest: null })}
          onCompleted={() => void run.check()}
        />
      )}
    </View>
  );
}

/** Takes the prompt out of the list when its time is over. */
function usePruning({ machineId, deadlineAt }: SecretPrompt): void {
  useEffect(() => {
    const leftMs = Math.max(0, deadlineAt - nowOf(machineId));
    if (leftMs > TIMER_MAX_MS) return;
    const timer = setTimeout(() => secretPromptStore.getState().prune(Date.now()), leftMs + PRUNE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [machineId, deadlineAt]);
}
