/** A row that shows the chosen option, and unfolds a list of all options below it. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from '../ChoiceRow';

/** Longer lists scroll on their own. */
const WHOLE_MAX = 12;
const LIST_MAX_HEIGHT = 300;
const OPTION_HEIGHT = 56;

type PresetOption = { id: string; label: string; detail?: string };

export function PresetDropdown({
  title,
  label,
  detail,
  icon,
  options,
  value,
  onChange,
  compact = false,
  disabled = false,
  testID,
}: {
  /** Names the choice for screen readers. */
  title: string;
  label: string;
  detail?: string;
  icon: IconName;
  /** Gateways have thousands of models. */
  options: readonly PresetOption[];
  value: string;
  onChange: (id: string) => void;
  compact?: boolean;
  disabled?: boolean;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [isOpen, setOpen] = useState(false);
  const choose = (id: string) => {
    setOpen(false);
    onChange(id);
  };
  const renderOption = ({ id, label, detail }: PresetOption) => (
    <ChoiceRow
      key={id}
      title={label}
      subtitle={detail}
      isChosen={id === value}
      onPress={() => choose(id)}
      testID={`${testID}-option-${id}`}
    />
  );
  return (
    <View style={[styles.frame, disabled && styles.disabled]}>
      <PlainPressable
        aria-expanded={isOpen}
        accessibilityLabel={`${title}: ${label}`}
        disabled={disabled}
        feedback="fill"
        onPress={() => setOpen(!isOpen)}
        style={[styles.trigger, compact && styles.compactTrigger]}
        testID={`${testID}-trigger`}
      >
        <Icon name={icon} size={20} color={textSecondary} />
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          {!!detail && (
            <Text numberOfLines={compact ? 1 : 2} style={styles.detail}>
              {detail}
            </Text>
          )}
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={textSecondary} />
      </PlainPressable>
      {isOpen && (
        <View role="radiogroup" accessibilityLabel={title} style={styles.list}>
          {options.length > WHOLE_MAX ? (
            <VirtualList
              rows={options}
              keyOf={({ id }) => id}
              renderRow={renderOption}
              estimatedRowHeight={OPTION_HEIGHT}
              maxHeight={LIST_MAX_HEIGHT}
            />
          ) : (
            options.map(renderOption)
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.control,
    overflow: 'hidden',
  },
  disabled: { opacity: 0.5 },
  trigger: {
    minHeight: ui.control.large,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
  },
  compactTrigger: { minHeight: ui.control.input },
  words: { flex: 1, minWidth: 0 },
  label: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  detail: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  list: {
    padding: ui.space[1],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
}));
