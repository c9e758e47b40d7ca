/** The page of an entry that the user has added to the navigation. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { useUserSlotsVisible } from '@/hooks/useUserSlots';
import { entryPageHtml, findEntry } from '@/sync/uiSlots/slotState';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';
import { UserSlotPage } from './UserSlotPage';

export function UserSlotRoute() {
  const { slug, entryId } = useLocalSearchParams();
  const visible = useUserSlotsVisible();
  const slots = useUiSlotsStore(({ state }) => state);
  useEffect(() => {
    if (!visible) router.dismissTo('/');
  }, [visible]);

  if (!visible || typeof slug !== 'string' || typeof entryId !== 'string') return null;
  const resolved = findEntry(slots, slug, entryId);
  if (!resolved) return null;
  const { title, slot } = resolved.entry;
  return (
    <View style={styles.page}>
      <DetailBackBar title={title} onBack={goBack} testID="plugin-page-back" />
      <View style={styles.body}>
        <UserSlotPage
          resolved={resolved}
          html={entryPageHtml(slots, resolved)}
          context={{ slug, entryId, slot }}
        />
      </View>
    </View>
  );
}

function goBack(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  body: { flex: 1, minHeight: 0 },
}));
