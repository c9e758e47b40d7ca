/** Takes the key of a provider's plan, with which the machine creates a profile for each of the plan's models. */
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { FormField } from '@/components/ui/FormField';
import { SecretField } from '@/components/ui/SecretField';
import { Section } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import type { PluginProfilePresets } from '@/sync/hostPlugins/hostPlugin';
import { machineApplyProfilePreset } from '@/sync/ops/profiles';
import { t } from '@/text';
import { refusalError } from '@/utils/rpcError';
import { SectionResult, pluginSectionStyles as styles } from './PluginSection';

const MAX_MODELS = 8;
const KEY_EXAMPLE = 'sk-…';

type Result = { isDone: boolean; text: string };

export function PluginPlanKeySection({
  machineId,
  pluginId,
  presets,
}: {
  machineId: string | undefined;
  pluginId: string;
  presets: PluginProfilePresets;
}) {
  const { name, models, regions, defaultModelId: model = '', keyPlaceholder, compressModelId } = presets;
  const [chosenRegion, setRegion] = useState<string>();
  const [key, setKey] = useState('');
  const [result, setResult] = useState<Result | null>(null);
  const applying = useAction();
  const region = chosenRegion ?? (presets.defaultRegion || regions[0]?.id);

  const apply = () => {
    if (!machineId || !key.trim() || applying.busy) return;
    setResult(null);
    const request = async () => {
      const answer = await machineApplyProfilePreset(machineId, pluginId, key.trim(), region);
      if (answer.success !== true) throw refusalError(answer.error || t('i18nOther.createFailed'));
      return answer;
    };
    void applying.run(request, {
      onDone: ({ count, promotedDefault, defaultProfileId: added = '' }) => {
        // The user may have started typing the next key.
        setKey((typed) => (typed === key ? '' : typed));
        const text = promotedDefault
          ? t('i18nOther.presetCreatedDefault', { count, model: added })
          : t('i18nOther.presetCreated', { count });
        setResult({ isDone: true, text });
      },
      onFailure: (_error, text) => setResult({ isDone: false, text }),
    });
  };

  return (
    <Section title={t('i18nOther.connectNamed', { name })}>
      <Surface tone="grouped" border style={styles.card} testID={`plugin-plan-key-${pluginId}`}>
        <Text style={styles.note}>{t('i18nOther.presetHint', { count: models.length, model })}</Text>
        {regions.length > 1 && (
          <View style={[styles.buttons, styles.start]}>
            {regions.map(({ id, label }) => (
              <Button
                key={id}
                label={label}
                variant={id === region ? 'primary' : 'secondary'}
                selected={id === region}
                size="compact"
                onPress={() => setRegion(id)}
                testID={`plugin-plan-region-${id}`}
              />
            ))}
          </View>
        )}
        <FormField label={t('i18nOther.planKey')}>
          <SecretField
            value={key}
            onChangeText={setKey}
            onSubmitEditing={apply}
            placeholder={keyPlaceholder || KEY_EXAMPLE}
            testID="plugin-plan-key"
          />
        </FormField>
        <View>
          {models.slice(0, MAX_MODELS).map(({ id, name: modelName, contextWindowTokens }) => (
            <Text key={id} style={styles.note}>
              {`${modelName || id} · ${contextWindowTokens ? `${Math.round(contextWindowTokens / 1000)}K` : 'auto'}`}
              {id === compressModelId && t('i18nOther.compressionSuffix')}
            </Text>
          ))}
        </View>
        {result && <SectionResult {...result} testID="plugin-plan-result" />}
        <View style={styles.buttons}>
          <Button
            label={t('i18nOther.addModels')}
            size="compact"
            disabled={!machineId || !key.trim()}
            loading={applying.busy}
            onPress={apply}
            testID="plugin-plan-apply"
          />
        </View>
      </Surface>
    </Section>
  );
}
