/** Chooses the model that summarises long conversations, among those of a subscription. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ChoiceMenu } from '@/components/ui/popover/ChoiceMenu';
import { Text } from '@/components/ui/Text';
import type { CompressChoice } from '@/sync/ops/models';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { pluginSectionStyles } from './PluginSection';
import type { PluginSubscription } from './usePluginSubscription';

const MENU_WIDTH = 300;

export function CompressionModelPicker({
  choice: { auto: model = '', selected, candidates },
  subscription: { isSavingCompression: isSaving, chooseCompression, reloadModels },
}: {
  choice: CompressChoice;
  subscription: PluginSubscription;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const control = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const toggle = () => {
    // The vendor may offer new models by now.
    if (!isOpen) void reloadModels();
    setOpen(!isOpen);
  };
  return (
    <View style={styles.picker}>
      <Text style={pluginSectionStyles.strong}>{t('i18nOther.compressionModel')}</Text>
      <Text style={pluginSectionStyles.note}>{t('i18nOther.compressionHint')}</Text>
      <PlainPressable
        ref={control}
        feedback="fill"
        aria-expanded={isOpen}
        disabled={isSaving}
        onPress={toggle}
        style={styles.control}
        testID="plugin-compression"
      >
        <Text numberOfLines={1} style={styles.value}>
          {selected || t('i18nOther.autoModel', { model })}
        </Text>
        {isSaving ? (
          <ActivityIndicator size="small" />
        ) : (
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={textSecondary} />
        )}
      </PlainPressable>
      <ChoiceMenu
        visible={isOpen}
        anchorRef={control}
        onClose={() => setOpen(false)}
        choices={[
          { key: null, label: t('i18nOther.recommendedModel', { model }) },
          ...candidates.map((key) => ({ key, label: key })),
        ]}
        chosen={selected}
        onChoose={chooseCompression}
        width={MENU_WIDTH}
        testID="plugin-compression-model"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  picker: { gap: ui.space[1] },
  control: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: ui.space[2],
    maxWidth: '100%',
    minHeight: ui.control.default,
    marginTop: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  value: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
}));
