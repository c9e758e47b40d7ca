/** The shared frame of the model pickers: a heading, a refresh button and the list. */
import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { IconButton } from '@/components/ui/IconButton';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import type { useModelPicker } from './useModelPicker';

export function ModelPickerCard({
  picker,
  title,
  description,
  texts,
  children,
  onClose,
  style,
  testID,
}: {
  picker: ReturnType<typeof useModelPicker>;
  title: string;
  description?: string;
  texts: { refresh: string; refreshFailed: string };
  children: ReactNode;
  onClose: () => void;
  style?: StyleProp<ViewStyle>;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { isLoading, failure, refresh, isRefreshing, hasFailed } = picker;
  return (
    <GlassCard style={[styles.card, style]} testID={testID}>
      <AppModalHeader
        title={title}
        subtitle={description}
        onClose={onClose}
        accessory={
          refresh &&
          (isRefreshing ? (
            <ActivityIndicator size="small" color={textSecondary} style={styles.refreshing} />
          ) : (
            <IconButton
              icon="refresh"
              label={texts.refresh}
              color={textSecondary}
              onPress={refresh}
              testID="model-picker-refresh"
            />
          ))
        }
      />
      {hasFailed && !failure && (
        <Text accessibilityLiveRegion="polite" style={styles.failure}>
          {texts.refreshFailed}
        </Text>
      )}
      {isLoading ? (
        <View style={styles.loading}>
          <ActivityIndicator size="small" color={textSecondary} />
        </View>
      ) : (
        <ScrollView style={styles.list} contentContainerStyle={styles.content}>
          {failure ? <LoadErrorState {...failure} variant="banner" /> : children}
        </ScrollView>
      )}
    </GlassCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    width: 320,
    maxWidth: '100%',
    maxHeight: 440,
  },
  refreshing: { width: ui.control.compact, height: ui.control.compact },
  failure: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[3],
    color: theme.colors.textSecondary,
  },
  loading: { padding: ui.space[8] },
  list: { flexGrow: 0, flexShrink: 1 },
  content: { padding: ui.space[2] },
}));
