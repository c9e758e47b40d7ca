/** Buttons at the right end of a conversation's header. */
import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassAction } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/**
 * `glass` changes only the colour of the icon, to match the header behind it; the button is a
 * GlassAction in both cases. `alert` adds a dot but leaves the spoken label as it is.
 */
export function WobbaProgressAction({
  onPress,
  glass = true,
  alert = false,
}: {
  onPress: () => void;
  /** Whether the button is on a glass header or on a plain one. */
  glass?: boolean;
  /** Something waits for the user. */
  alert?: boolean;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <GlassAction label={t('i18nSession.progress')} onPress={onPress} testID="header-progress">
      <Icon
        name="checkmark-circle-outline"
        size={ICON_SIZE}
        color={glass ? colors.text : colors.header.tint}
      />
      {alert && <View style={styles.alert} />}
    </GlassAction>
  );
}

export function WobbaHistorySearchAction({ machineId }: { machineId: string | undefined }) {
  const { colors } = useUnistyles().theme;
  // The hook runs inside the condition, but it does so in every render and before the return, so
  // the order of the hooks stays the same. The machine's id may be undefined, which is left to the
  // hook.
  if (!useMachineSupportsSessionSearch(machineId)) return null;
  return (
    <GlassAction
      label={t('sessionSearch.entry')}
      onPress={() => router.push('/session/search')}
      testID="header-search"
    >
      <Icon name="search" size={ICON_SIZE} color={colors.text} />
    </GlassAction>
  );
}

/**
 * Stands below the components that use it. That works because they read it when they render, after
 * the whole module has been evaluated.
 */
const ICON_SIZE = 19;

/**
 * The dot overlaps the corner of the icon, and its border in the surface colour sets it apart. It
 * ignores the pointer, so that a press on it still reaches the button.
 */
const styles = StyleSheet.create((theme) => ({
  alert: {
    position: 'absolute',
    top: 3,
    right: 3,
    width: 10,
    height: 10,
    borderWidth: 2,
    borderRadius: ui.radius.pill,
    borderColor: theme.colors.surface,
    backgroundColor: theme.colors.warningCritical,
    pointerEvents: 'none',
  },
}));
