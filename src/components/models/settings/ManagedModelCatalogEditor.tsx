/** A JSON editor for a machine's managed models, for users who operate a service of their own. */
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
import { isUnansweredChange } from '@/utils/rpcError';
import { parseCatalogue, readCatalogue, replaceCatalogue } from './catalogueJson';
import { sectionStyles } from './sectionStyles';

const FIELD_HEIGHT = 280;
const INPUT_HEIGHT = 264;

/** Use the machine's id as the `key`, since the edited text belongs to one machine. */
export function ManagedModelCatalogEditor({ machineId }: { machineId: string }) {
  const catalogue = useKeyedLoad(machineId, readCatalogue);
  /** Null until the user types something. */
  const [typed, setTyped] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const { run, busy } = useAction();
  const isEditable = catalogue.loadedOnce && !busy;
  const text = typed ?? catalogue.data ?? '';
  const shownError = error ?? (catalogue.error && failureWords(catalogue.error));

  const replace = (models: unknown[] | null) => {
    setError(null);
    const replaceAndShow = async () => {
      const stored = await replaceCatalogue(machineId, models);
      catalogue.update(() => stored);
      setTyped(null);
    };
    const showFailure = (failure: unknown, words: string) => {
      setError(words);
      // The change may have been made all the same.
      if (isUnansweredChange(failure)) void catalogue.reload();
    };
    void run(replaceAndShow, { onFailure: showFailure });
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
