import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { SecretsSettingsPanel } from './SecretsSettingsPanel';

export function SecretsSettingsScreen() {
  const { machineId, requestId } = useLocalSearchParams<{ machineId?: string; requestId?: string }>();
  return <SecretsSettingsPanel routeMachineId={machineId} requestId={requestId} focused={useIsFocused()} />;
}
