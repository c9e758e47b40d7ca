/** For whoever runs a service of their own: the managed models of a machine, edited as JSON. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { parseCatalogue, readCatalogue, replaceCatalogue } from './catalogueJson';
import { sectionStyles } from './sectionStyles';

const FIELD_HEIGHT = 280;
const INPUT_HEIGHT = 264;

/** What is typed belongs to one machine: give it that machine's id as its key. */
export function ManagedModelCatalogEditor({
  machineId,
  onSaved,
}: {
  machineId: string;
  /** The machine offers other models now. */
  onSaved: () => Promise<unknown>;
}) {
  const catalogue = useKeyedLoad(machineId, readCatalogue);
  /** Null until something is typed. */
  const [typed, setTyped] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const { run, busy } = useAction();
  const isEditable = catalogue.loadedOnce && !busy;
  const text = typed ?? catalogue.data ?? '';
  const shownError = error ?? (catalogue.error && failureWords(catalogue.error));

  const replace = (models: unknown[] | null) => {
    setError(null);
    const replaceAndTell = async () => {
      const held = await replaceCatalogue(machineId, models);
      catalogue.update(() => held);
      setTyped(null);
      await onSaved();
    };
    void run(replaceAndTell, { onFailure: (failure) => setError(failureWords(failure)) });
  };
  const save = () => {
    let models: unknown[];
    try {
      models = parseCatalogue(text);
    } catch (failure) {
      setError(failure instanceof Error ? failure.message : String(failure));
      return;
    }
    replace(models);
  };

  return (
    <View style={sectionStyles.form}>
      <Text style={sectionStyles.note}>
        {t('i18nSettings.usesTheSameDaemonStorageDefaultsRemovesTheOverride')}
      </Text>
      <TextField
        multiline
        value={text}
        onChangeText={setTyped}
        editable={isEditable}
        accessibilityLabel={t('i18nSettings.managedModelCatalogJSON')}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        containerStyle={styles.field}
        style={styles.input}
        testID="catalog-json"
      />
      <View style={styles.buttons}>
        <Button
          size="compact"
          label={t('i18nSettings.saveModelCatalog')}
          disabled={!isEditable}
          onPress={save}
          testID="catalog-save"
        />
        <Button
          size="compact"
          variant="ghost"
          label={t('i18nSettings.restoreDefaultCatalog')}
          disabled={!isEditable}
          onPress={() => replace(null)}
          testID="catalog-reset"
        />
      </View>
      {!!shownError && <FailureText>{shownError}</FailureText>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  field: { height: FIELD_HEIGHT },
  input: { ...ui.type.code, ...Typography.mono(), height: INPUT_HEIGHT, color: theme.colors.text },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3] },
}));
