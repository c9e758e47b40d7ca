/** Asks for a secret that a plugin needs. The typed value reaches the plugin sealed, and this panel never sees it. */
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { onDemand } from '@/components/ui/onDemand';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { PluginSecureInputForm } from '@/sync/hostPlugins/hostPlugin';
import { askMachine } from '@/sync/ops/envelope';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import { type TextKey, t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { pluginSectionStyles as styles } from './PluginSection';

const SecureInputPrompt = onDemand(
  async () => (await import('@/components/decisions/secret/SecureInputPrompt')).SecureInputPrompt,
);

export function PluginSecureInputFormPanel({
  machineId,
  pluginId,
  form,
}: {
  machineId: string;
  pluginId: string;
  /** The plugin provides the texts. */
  form: PluginSecureInputForm;
}) {
  const { title, description, buttonLabel, action, placeholder } = form;
  const host = useKeyedLoad([machineId, pluginId], ([machine, plugin]) => takesSecrets(machine, plugin));
  const [request, setRequest] = useState<SecureInputRequest | null>(null);
  const [isSaved, setSaved] = useState(false);
  const note = noteKey({ isSaved, isReady: host.data, hasFailed: !!host.error });
  return (
    <>
      <Surface tone="grouped" border style={styles.card} testID={`plugin-secure-input-${pluginId}`}>
        <View>
          <Text accessibilityRole="header" style={styles.strong}>
            {title}
          </Text>
          <Text style={styles.note}>{description}</Text>
        </View>
        <View style={styles.buttons}>
          <Button
            label={buttonLabel || title}
            size="compact"
            disabled={!host.data}
            onPress={() => setRequest({ action, title, message: description, placeholder })}
            testID={`plugin-secure-input-open-${pluginId}`}
          />
        </View>
        {note && (
          <Text accessibilityRole="alert" style={styles.note}>
            {t(note)}
          </Text>
        )}
      </Surface>
      {request && (
        <SecureInputPrompt
          request={request}
          machineId={machineId}
          pluginId={pluginId}
          onClose={() => setRequest(null)}
          onCompleted={() => setSaved(true)}
        />
      )}
    </>
  );
}

function noteKey({
  isSaved,
  isReady,
  hasFailed,
}: {
  isSaved: boolean;
  isReady: boolean | undefined;
  hasFailed: boolean;
}): TextKey | null {
  if (isSaved) return 'pluginSecureInput.saved';
  if (hasFailed) return 'pluginSecureInput.hostUnavailable';
  return isReady === false ? 'pluginSecureInput.upgradeRequired' : null;
}

/** Older machines would pass the plugin a sealed value that it can't open. */
async function takesSecrets(machineId: string, pluginId: string): Promise<boolean> {
  const call = { pluginId, method: 'platform.plugin.getState', params: {} };
  const { success, data } = await askMachine(machineId, 'plugin-rpc', call);
  const capabilities = isJsonObject(data) && data.capabilities;
  return success !== false && isJsonObject(capabilities) && capabilities.rpcBuiltinCommandDependency === true;
}
