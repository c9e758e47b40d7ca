/** The page of an entry that the user has added to the navigation. */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { useUserSlotsVisible } from '@/hooks/useUserSlots';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { entryPageHtml, findEntry } from '@/sync/uiSlots/slotState';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';
import { t } from '@/text';
import { UserSlotPage } from './UserSlotPage';

export function UserSlotRoute() {
  const { slug, entryId } = useLocalSearchParams();
  const visible = useUserSlotsVisible();
  const isInFront = useScreenInFront();
  const slots = useUiSlotsStore(({ state }) => state);
  const isLoaded = useUiSlotsStore(({ loaded }) => loaded);
  const isOnline = useIsMachineOnline(useWobbaMachineId());
  const isReady = useStorage((state) => state.isDataReady);
  // A machine that is online will soon report what it can do, for instance after the page was reloaded.
  const isClosed = !visible && isReady && !isOnline;
  useEffect(() => {
    // From behind another screen, this would close that screen.
    if (isClosed && isInFront) router.dismissTo('/');
  }, [isClosed, isInFront]);

  if (isClosed || typeof slug !== 'string' || typeof entryId !== 'string') return null;
  const resolved = visible && findEntry(slots, slug, entryId);
  const isLoading = (!visible || !isLoaded) && !resolved;
  const title = resolved ? resolved.entry.title : isLoading ? '' : t('plugins.pageTitle');
  return (
    <View style={styles.page}>
      {/* The bar stays when the entry was removed, as the only way back. */}
      <DetailBackBar title={title} onBack={goBack} testID="plugin-page-back" />
      {isLoading && <CenteredNotice testID="load-waiting" />}
      {resolved && (
        <View style={styles.body}>
          <UserSlotPage
            resolved={resolved}
            html={entryPageHtml(slots, resolved)}
            context={{ slug, entryId, slot: resolved.entry.slot }}
            covered={!isInFront}
          />
        </View>
      )}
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
