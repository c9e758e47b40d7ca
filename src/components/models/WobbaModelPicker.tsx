/**
 * Lets the user choose the model of a persona's conversation, or follow the computer's default. The models
 * are grouped by source, each with its remaining quota.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { Text } from '@/components/ui/Text';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { useModelQuota } from '@/hooks/useModelQuota';
import { buildSources, readsVendorQuota, wobbaPickerData } from '@/sync/models/modelSources';
import { sourceQuotaView } from '@/sync/models/quotaView';
import { menuGroups } from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { MenuGroupSection } from './MenuGroupSection';
import { ModelPickerCard } from './ModelPickerCard';
import { useModelPicker } from './useModelPicker';

export function WobbaModelPicker({
  machineId,
  currentModelId,
  onSelect,
  onClose,
}: {
  machineId: string | undefined;
  /** "default" follows the computer's default model. */
  currentModelId: string;
  onSelect: (modelId: string) => void;
  onClose: () => void;
}) {
  const picker = useModelPicker(machineId);
  const { models } = picker;
  // This must not be the last chosen model: the automatic entry would then follow every choice, and always
  // look chosen.
  const defaultModelId = picker.systemDefaultModelId || picker.defaultModelId;
  const defaultModel = models.find(({ id }) => id === defaultModelId);
  const isAutomatic = !currentModelId || currentModelId === 'default' || currentModelId === defaultModelId;
  const signedIn = useIsSignedIn();
  const quota = useModelQuota(machineId, { subscriptions: models.some(readsVendorQuota), signedIn });
  const data = { ...wobbaPickerData(models, defaultModelId, signedIn), ...quota };
  const groups = menuGroups(buildSources(data), 'chat');
  const topUp = () => {
    onClose();
    navigateToSettings('topup');
  };
  const choose = (modelId: string) => {
    onClose();
    onSelect(modelId);
  };
  return (
    <ModelPickerCard
      picker={picker}
      title={t('modelV4.composerTitle')}
      texts={{ refresh: t('modelV4.refreshModels'), refreshFailed: t('modelV4.refreshFailed') }}
      onClose={onClose}
      style={styles.card}
      testID="wobba-model-picker"
    >
      <View role="radiogroup" style={styles.content}>
        <MenuRow
          label={t('modelV4.composerChatAuto')}
          hint={
            defaultModel
              ? t('modelV4.autoNow', { model: defaultModel.name || defaultModel.id })
              : t('modelV4.autoNone')
          }
          checked={isAutomatic}
          disabled={!defaultModel}
          onPress={() => choose(defaultModelId)}
          testID="wobba-model-automatic"
        />
        {groups.length === 0 && <Text style={styles.none}>{t('modelV4.noSourcesBanner')}</Text>}
        {groups.map(({ source: group, models: listed }) => {
          const isChosen = (profileId?: string) => !isAutomatic && profileId === currentModelId;
          return (
            <MenuGroupSection
              key={group.key}
              title={group.title}
              count={listed.length}
              holdsCurrent={listed.some(({ profileId }) => isChosen(profileId))}
              quota={sourceQuotaView(group, data)}
              onQuotaRetry={quota.retry}
              onTopUp={group.key === 'managed' ? topUp : undefined}
              testID={`wobba-model-source-${group.key}`}
            >
              {listed.map(({ key, name, note, profileId = '' }) => (
                <MenuRow
                  key={key}
                  label={name || profileId}
                  hint={note ?? undefined}
                  checked={isChosen(profileId)}
                  disabled={!group.usable}
                  onPress={() => choose(profileId)}
                  testID={`profile-picker-model-${profileId}`}
                />
              ))}
            </MenuGroupSection>
          );
        })}
      </View>
    </ModelPickerCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: 340, maxHeight: 520 },
  content: { gap: ui.space[2] },
  none: { ...ui.type.bodySmall, padding: ui.space[3], color: theme.colors.textSecondary },
}));
