import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField } from '@/components/ui/FormField';
import { touchGap } from '@/components/ui/hitArea';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ApiFormat } from './profileDraft';

/** The names of API formats are the same in every language. */
const FORMATS = [
  ['anthropic', 'Anthropic'],
  ['openai', 'OpenAI'],
  ['gemini', 'Gemini'],
] as const;

export function ApiFormatPills({
  value,
  onChange,
  testID,
}: {
  value: ApiFormat;
  onChange: (format: ApiFormat) => void;
  testID: string;
}) {
  return (
    <FormField label={t('settingsSweep.apiFormat')}>
      <View style={styles.row}>
        {FORMATS.map(([format, name]) => (
          <ChoicePill
            key={format}
            label={name}
            selected={format === value}
            onPress={() => onChange(format)}
            testID={`${testID}-${format}`}
          />
        ))}
      </View>
    </FormField>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
});
