/** The chips at the foot of the composer that show and change how the agent works: its model, its effort and fast mode. */
import type { ReactNode } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { AgentProps } from './agentInputTypes';
import { composerControl } from './composerControl';
import type { composerModel } from './composerModel';
import { effortName, isEffortSet } from './efforts';

/** The chips of a conversation. A chip that could change nothing is hidden. */
export function ComposerChips({
  agent,
  model: { label, effortLevels },
  wobbaIm,
}: {
  agent: AgentProps;
  model: ReturnType<typeof composerModel>;
  wobbaIm: boolean;
}) {
  const { llmProfiles = [], onLlmProfileChange, onModelPress, runtimeEffort, onEffortPress } = agent;
  const { fastMode = false, fastModeSupported = false, onFastModeChange } = agent;
  const isFast = fastMode && fastModeSupported;
  return (
    <>
      {(onModelPress || (onLlmProfileChange && llmProfiles.length > 0)) && (
        <ModelChip label={label} isFast={isFast} wobbaIm={wobbaIm} onPress={onModelPress} />
      )}
      {onEffortPress && effortLevels.some((level) => level !== 'default') && (
        <EffortChip effort={runtimeEffort} onPress={onEffortPress} />
      )}
      {!wobbaIm && fastModeSupported && onFastModeChange && (
        <FastModeChip isFast={isFast} onChange={onFastModeChange} />
      )}
    </>
  );
}

const ICON_SIZE = 16;
const CHEVRON_SIZE = 14;

type ChipProps = {
  accessibilityLabel: string;
  /** The border's colour. Without one, the border is invisible. */
  color?: string;
  pressed?: boolean;
  /** In a narrow bar, this chip shrinks before the others. */
  shrinksFirst?: boolean;
  onPress: () => void;
  testID: string;
  children: ReactNode;
};

function Chip({ color, pressed, shrinksFirst = false, onPress, children, ...rest }: ChipProps) {
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable
      {...rest}
      aria-selected={pressed}
      feedback="fill"
      onPress={press}
      style={[styles.chip, shrinksFirst && styles.shrinkingFirst, !!color && { borderColor: color }]}
    >
      {children}
    </PlainPressable>
  );
}

function ModelChip({
  label,
  isFast,
  wobbaIm,
  onPress,
}: {
  label: string;
  isFast: boolean;
  /** The compact chat with a persona. */
  wobbaIm: boolean;
  onPress?: () => void;
}) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  const icon = wobbaIm ? 'sparkles-outline' : isFast ? 'flash' : undefined;
  return (
    <Chip
      accessibilityLabel={t('common.labelled', { label: t('i18nSession.model'), value: label })}
      shrinksFirst
      onPress={() => onPress?.()}
      testID="agent-input-model-button"
    >
      {icon && <Icon name={icon} size={CHEVRON_SIZE} color={text} />}
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Icon name="chevron-down" size={CHEVRON_SIZE} color={textSecondary} />
    </Chip>
  );
}

function EffortChip({ effort, onPress }: { effort?: string | null; onPress: () => void }) {
  const { accent, textSecondary } = useUnistyles().theme.colors;
  const name = isEffortSet(effort) ? effortName(effort) : undefined;
  const title = t('i18nSession.effort');
  return (
    <Chip
      accessibilityLabel={name ? `${title}: ${name}` : title}
      color={name && accent.base}
      onPress={onPress}
      testID="agent-input-effort-chip"
    >
      <Icon name="options-outline" size={ICON_SIZE} color={name ? accent.base : textSecondary} />
      {name && (
        <Text numberOfLines={1} style={styles.label}>
          {name}
        </Text>
      )}
    </Chip>
  );
}

function FastModeChip({ isFast, onChange }: { isFast: boolean; onChange: (fast: boolean) => void }) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  return (
    <Chip
      accessibilityLabel={t('i18nSession.fastMode')}
      color={isFast ? text : undefined}
      pressed={isFast}
      onPress={() => onChange(!isFast)}
      testID="agent-input-fast-mode-chip"
    >
      <Icon
        name={isFast ? 'flash' : 'flash-outline'}
        size={ICON_SIZE}
        color={isFast ? text : textSecondary}
      />
    </Chip>
  );
}

const styles = StyleSheet.create((theme) => ({
  chip: {
    ...composerControl.chip,
    flexShrink: 1,
    maxWidth: 168,
    paddingHorizontal: ui.space[2],
    borderWidth: 1,
    borderColor: 'transparent',
  },
  // With a smaller factor, the other chips would lose a fraction of a pixel, which already cuts their text.
  shrinkingFirst: { flexShrink: 100_000, minWidth: 64 },
  label: { ...composerControl.label, flexShrink: 1, color: theme.colors.text },
}));
