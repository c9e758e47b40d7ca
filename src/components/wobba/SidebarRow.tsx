import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useStorage } from '@/sync/store/storage';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** The way to one conversation, with a dot while its agent works or its reply is unread. */
export function SidebarRow({
  sessionId,
  title,
  leading,
  selected,
  onPress,
}: {
  sessionId: string;
  title: string;
  leading?: ReactNode;
  selected: boolean;
  onPress: () => void;
}) {
  const { status, radio } = useUnistyles().theme.colors;
  const working = useStorage(({ sessions }) => sessions.get(sessionId)?.thinking ?? false);
  const unread = useStorage(({ sessions }) => sessions.get(sessionId)?.unread ?? false);
  return (
    <PlainPressable
      aria-current={selected ? 'page' : undefined}
      onPress={onPress}
      feedback="tint"
      style={[styles.row, selected && styles.selected]}
      testID={`sidebar-row-${sessionId}`}
    >
      {leading}
      <Text numberOfLines={1} style={[styles.title, unread && styles.unread]}>
        {title}
      </Text>
      {(working || unread) && (
        <View testID={working ? 'row-working' : 'row-unread'}>
          <StatusDot size={8} color={working ? status.default : radio.active} isPulsing={working} />
        </View>
      )}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[2],
    paddingVertical: 6,
    borderRadius: ui.radius.control,
  },
  selected: { backgroundColor: theme.colors.accent.subtle },
  title: { ...ui.type.secondary, flex: 1, color: theme.colors.text },
  unread: { ...semiBoldText(), color: theme.colors.text },
}));
