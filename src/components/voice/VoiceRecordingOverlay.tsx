import { View } from 'react-native';
import { ComposerIconButton } from '@/components/composer/ComposerControlButton';
import { t } from '@/text';

/** STAND-IN: shows no time and no sound yet, and only ends the recording. */
export function VoiceRecordingOverlay({ onStop }: { onStop?: () => void }) {
  return (
    <View style={{ alignItems: 'center', padding: 16 }}>
      <ComposerIconButton
        accessibilityLabel={t('i18nWobba.stopDictation')}
        icon="stop"
        onPress={() => onStop?.()}
      />
    </View>
  );
}
