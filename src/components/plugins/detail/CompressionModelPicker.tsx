/** Chooses the model that summarises long conversations, among those of a subscription. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { CompressChoice } from '@/sync/ops/models';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { pluginSectionStyles } from './PluginSection';
import type { PluginSubscription } from './usePluginSubscription';

const LIST_MAX_WIDTH = 300;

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
  const choose = (id: string | null) => {
    setOpen(false);
    // The entry that had the keyboard's focus goes away with the list.
    control.current?.focus();
    chooseCompression(id);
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
      {isOpen && (
        <View role="radiogroup" aria-label={t('i18nOther.compressionModel')} style={styles.list}>
          {[null, ...candidates].map((id) => {
            const isChosen = id === selected;
            return (
              <PlainPressable
                key={id}
                role="radio"
                aria-checked={isChosen}
                feedback="fill"
                onPress={() => choose(id)}
                style={[styles.entry, isChosen && styles.chosen]}
                testID={`plugin-compression-model-${id ?? 'auto'}`}
              >
                <Text numberOfLines={1} style={[styles.value, isChosen && semiBoldText()]}>
                  {id ?? t('i18nOther.recommendedModel', { model })}
                </Text>
              </PlainPressable>
            );
          })}
        </View>
      )}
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
  list: {
    width: '100%',
    maxWidth: LIST_MAX_WIDTH,
    padding: ui.space[1],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    // On the card's own colour, the mark of the chosen entry would not show in the dark theme.
    backgroundColor: theme.colors.surface,
  },
  entry: {
    justifyContent: 'center',
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  chosen: { backgroundColor: theme.colors.surfacePressed },
  value: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
}));
