/** Lets the user choose the reasoning effort of a conversation's model. */
import { ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { EffortSelector } from '@/components/models/EffortSelector';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { t } from '@/text';

export function EffortPickerModal({
  value,
  availableLevels,
  onSelect,
  onClose,
}: {
  value: string;
  availableLevels?: readonly string[];
  onSelect: (level: string) => void;
  onClose: () => void;
}) {
  return (
    <GlassCard style={styles.card} testID="effort-picker">
      <AppModalHeader title={t('i18nWobba.reasoningEffort')} onClose={onClose} />
      <ScrollView style={styles.list}>
        <EffortSelector
          title=""
          value={value}
          availableLevels={availableLevels}
          onChange={(level) => {
            onClose();
            onSelect(level);
          }}
        />
      </ScrollView>
    </GlassCard>
  );
}

const styles = StyleSheet.create({
  card: { width: 320, maxWidth: '100%' },
  list: { flexGrow: 0, maxHeight: 520 },
});
