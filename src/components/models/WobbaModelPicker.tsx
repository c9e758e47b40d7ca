/**
 * Chooses the model of a conversation that is shown as the chat of a persona. It may follow the computer's default.
 * STAND-IN: the sources don't say yet what is left of their quotas.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ChoiceRow } from './ChoiceRow';
import { LlmProfileList } from './LlmProfileList';
import { ModelPickerCard } from './ModelPickerCard';
import type { MachineModels } from './machineModels';
import { useModelPicker } from './useModelPicker';

export function WobbaModelPicker({
  source,
  currentModelId,
  onSelect,
  onClose,
}: {
  source: MachineModels;
  /** "default" follows the default. */
  currentModelId: string;
  onSelect: (modelId: string) => void;
  onClose: () => void;
}) {
  const { accent } = useUnistyles().theme.colors;
  const picker = useModelPicker(source);
  const { models, defaultModelId } = picker;
  const defaultModel = models.find(({ id }) => id === defaultModelId);
  const isAutomatic = !currentModelId || currentModelId === 'default' || currentModelId === defaultModelId;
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
      testID="wobba-model-picker"
    >
      <View style={styles.content}>
        <ChoiceRow
          mark={<Icon name="sparkles-outline" size={20} color={accent.base} />}
          title={t('modelV4.composerChatAuto')}
          subtitle={
            defaultModel
              ? t('modelV4.autoNow', { model: defaultModel.name || defaultModel.id })
              : t('modelV4.autoNone')
          }
          isChosen={isAutomatic}
          disabled={!defaultModel}
          onPress={() => choose(defaultModelId)}
          testID="wobba-model-automatic"
        />
        {models.length === 0 && <Text style={styles.none}>{t('modelV4.noSourcesBanner')}</Text>}
        <LlmProfileList
          models={models}
          selectedModelId={isAutomatic ? undefined : currentModelId}
          defaultModelId={defaultModelId}
          onModelChange={choose}
          variant="modal"
        />
      </View>
    </ModelPickerCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { gap: ui.space[2] },
  none: { ...ui.type.bodySmall, padding: ui.space[3], color: theme.colors.textSecondary },
}));
