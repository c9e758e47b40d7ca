/** Why a secret can't be typed yet, and what the user can do about it. */
import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { SecretPromptPhase } from '@/attention/secretPromptRun';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { useReturn } from '@/hooks/useReturn';
import { canOfferLegacyImport } from '@/sync/vault/vaultRecords';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SecretPromptError, type SecretPromptPartProps } from './SecretPromptForm';

export function SecretPromptPreflightPanel({ prompt, run, state }: SecretPromptPartProps) {
  const { id, machineId, durableRequest } = prompt;
  const { phase, busy, error, legacyVaultAvailable, isThisComputer } = state;
  const machineName = useOtherMachineName(machineId ?? undefined);
  const isChecking = phase === 'checking';
  const needsVault = phase === 'uninitialized' || phase === 'locked';
  const canImport =
    phase === 'uninitialized' &&
    canOfferLegacyImport({ legacyVaultAvailable, targetIsThisComputer: isThisComputer });
  // The vault may have been made ready on another page.
  useReturn(() => {
    if (needsVault) void run.check({ isQuiet: true });
  });
  const openSecrets = () => {
    // The page looks for the request in the list, which lacks those of cards from other machines.
    secretPromptStore.getState().applyEvent('created', prompt);
    router.push({ pathname: '/settings/secrets', params: { machineId: machineId ?? '', requestId: id } });
  };

  return (
    <>
      <View style={styles.words}>
        <Text style={dockStyles.title}>{t(titleOf(phase))}</Text>
        {machineName && <Text style={dockStyles.hint}>{machineName}</Text>}
        <Text style={dockStyles.hint}>{t(hintOf(phase))}</Text>
        <Text style={dockStyles.hint}>
          {t(durableRequest ? 'i18nLive.durableHint' : 'i18nLive.preparationHint')}
        </Text>
      </View>
      <SecretPromptError error={error} />
      <AnswerRow>
        <PanelButton
          label={t('i18nLive.cancelRequest')}
          disabled={busy}
          onPress={() => void run.decline()}
          testID="secret-prompt-cancel"
        />
        {machineId && needsVault && (
          <PanelButton
            label={t(phase === 'locked' ? 'i18nLive.unlockVault' : 'i18nLive.createVault')}
            variant="primary"
            onPress={() => void run.openVault()}
            testID="secret-prompt-vault"
          />
        )}
        {canImport && (
          <>
            <PanelButton
              label={t('i18nFinal.importLegacyVault')}
              onPress={() => void run.importVault()}
              testID="secret-prompt-import-legacy"
            />
            <Text style={[dockStyles.hint, styles.importHint]}>{t('i18nFinal.importLegacyVaultHint')}</Text>
          </>
        )}
        {needsVault && (
          <PanelButton
            label={t('i18nLive.openSecrets')}
            onPress={openSecrets}
            testID="secret-prompt-open-secrets"
          />
        )}
        <PanelButton
          label={t('i18nLive.resumeRequest')}
          disabled={isChecking}
          onPress={() => void run.check()}
          testID="secret-prompt-resume"
        />
      </AnswerRow>
    </>
  );
}

function PanelButton(props: ButtonProps) {
  return <Button variant="secondary" size="compact" {...props} />;
}

function titleOf(phase: SecretPromptPhase): TextKey {
  if (phase === 'review') return 'i18nLive.reviewTitle';
  return phase === 'unavailable' ? 'i18nLive.unavailableTitle' : 'i18nLive.prepareVault';
}

function hintOf(phase: SecretPromptPhase): TextKey {
  switch (phase) {
    case 'checking':
      return 'i18nLive.checkingSecret';
    case 'review':
      return 'i18nLive.reviewHint';
    case 'uninitialized':
      return 'i18nLive.createVaultHint';
    case 'locked':
      return 'i18nLive.lockedVaultHint';
    default:
      return 'i18nLive.unverifiedSecret';
  }
}

const styles = StyleSheet.create({
  words: { gap: ui.space[1] },
  importHint: { width: '100%' },
});
