/** The phone's drawer with made-up personas, some with unread replies or open requests. */
import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PUSH_DRAWER_MAX_WIDTH } from '@/components/shell/home/pushDrawerGeometry';
import { WobbaSidebar } from '@/components/shell/sidebar/WobbaSidebar';
import { seedDrawer } from './fixtures/personaSeeds';

export function WobbaDrawerUnreadDev() {
  const isWxRead = useLocalSearchParams<{ read?: string }>().read === 'wx';
  // Screens that open from the drawer show real data.
  const focused = useIsFocused();
  useEffect(() => {
    if (focused) return seedDrawer({ isWxRead });
  }, [focused, isWxRead]);
  return (
    <View style={styles.page}>
      <View style={styles.drawer} testID="wobba-drawer-unread-dev">
        <WobbaSidebar inDrawer />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  drawer: {
    flex: 1,
    width: '100%',
    maxWidth: PUSH_DRAWER_MAX_WIDTH,
    backgroundColor: theme.colors.groupped.background,
  },
}));
