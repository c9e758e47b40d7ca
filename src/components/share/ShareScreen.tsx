/** The screen on which the user sends content of another app to a persona. */

import { useLocalSearchParams } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Text } from '@/components/ui/Text';
import { WobbaPickList } from '@/components/wobba/WobbaPickList';
import { UNNAMED_WOBBA } from '@/sync/personas/wobbaRecords';
import { ui } from '@/theme/sizeTokens';
import { ShareBar } from './ShareBar';
import { ShareConfirm } from './ShareConfirm';
import { SHARE_TEXTS, shareSummaryText } from './shareTexts';
import { leaveShare, useShareScreen } from './useShareScreen';

export function ShareRoute() {
  const { id, ask } = useLocalSearchParams<{ id?: string | string[]; ask?: string }>();
  return <ShareScreen draftId={typeof id === 'string' ? id : undefined} ask={ask === '1'} />;
}

export function ShareScreen({ draftId, ask = false }: { draftId?: string; ask?: boolean }) {
  const share = useShareScreen(draftId, ask);
  const { owner, machineId, draft, busy, error, frozen, selected, selectedId } = share;
  const insets = useSafeAreaInsets();
  const { top, bottom } = insets;

  if (!owner) {
    return (
      <View style={styles.screen} testID="share-login">
        <ShareBar title={SHARE_TEXTS.signIn} onCancel={share.cancel} busy={busy} top={top} />
        {/* The bar above already covers the top inset. */}
        <SafeAreaInsetsContext value={{ ...insets, top: 0 }}>
          <BrowserAuthEntry />
        </SafeAreaInsetsContext>
      </View>
    );
  }
  if (!share.available) {
    return (
      <NothingToShare testID="share-unavailable" top={top}>
        {SHARE_TEXTS.unavailable}
      </NothingToShare>
    );
  }
  if (share.loaded && !draft && !share.isLeaving) {
    return (
      <NothingToShare testID="share-empty" top={top}>
        {error || SHARE_TEXTS.empty}
      </NothingToShare>
    );
  }
  return (
    <View style={styles.screen} testID="share-screen">
      <ShareBar title={SHARE_TEXTS.sendTo} onCancel={share.cancel} busy={busy} top={top} />
      {draft && <Text style={styles.summary}>{shareSummaryText(draft)}</Text>}
      {machineId && (share.wobbas.length > 0 || share.isMachineOnline !== false) ? (
        <WobbaPickList
          machineId={machineId}
          selectedId={selectedId}
          lastUsedId={share.lastUsedId}
          onPick={share.pick}
          disabled={busy}
        />
      ) : (
        <CenteredNotice icon={null} hint={SHARE_TEXTS.noComputer} />
      )}
      {share.confirming && draft && (
        <ShareConfirm
          draft={draft}
          wobbaName={selected?.name ?? UNNAMED_WOBBA}
          wobbaColor={selected?.color ?? null}
          prompt={share.prompt}
          onPrompt={(prompt) => share.editDraft({ prompt })}
          error={error}
          busy={busy}
          frozen={frozen}
          onSend={share.send}
          onClose={share.closeConfirm}
          top={top}
          bottom={bottom}
        />
      )}
    </View>
  );
}

function NothingToShare({ testID, top, children }: { testID: string; top: number; children: ReactNode }) {
  return (
    <View style={styles.screen} testID={testID}>
      <ShareBar title={SHARE_TEXTS.sendTo} onCancel={leaveShare} busy={false} top={top} />
      <CenteredNotice icon={null} hint={String(children)} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  screen: { flex: 1, backgroundColor: theme.colors.surface },
  summary: {
    ...ui.type.bodySmall,
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
