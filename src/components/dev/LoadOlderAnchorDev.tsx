/**
 * The chat list over a transcript whose older pages arrive late, or when they are released by hand. The
 * scroll position must stay.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChatList } from '@/components/chat/list/ChatList';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { useSession } from '@/sync/store/sessionHooks';
import { storage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { residentTranscript } from '@/sync/transcriptLoader/pagePlan';
import { resyncLiveSubscriptions } from '@/sync/transcriptLoader/sessionInterest';
import { ui } from '@/theme/sizeTokens';
import {
  installLoadOlderStubs,
  LOAD_OLDER_MACHINE_ID,
  LOAD_OLDER_SESSION_ID,
} from './fixtures/installLoadOlderStubs';
import { loadOlderParams, makeTailMessage } from './fixtures/pagedTranscript';
import { seedFixtureConversation } from './fixtures/seededConversation';

/**
 * Mounts the chat list on a seeded session whose loads are answered by stubs, so that older pages
 * can be delayed or held back while the scroll position is watched. The effect installs the stubs,
 * seeds the session and asks `sync` for the latest messages; the list appears once that promise
 * has resolved and the store knows the session. The stubs report back through two callbacks, which
 * feed the counter and the release button. A change of the route parameters runs the cleanup and
 * then the whole setup again.
 */
const TAIL_MESSAGES = 3;

export function LoadOlderAnchorDev() {
  const { total, delayMs, isHolding } = loadOlderParams(
    useLocalSearchParams<{ total?: string; delay?: string; hold?: string }>(),
  );
  // Counts the loads reported by the stubs. A new setup after a parameter change doesn't reset it,
  // so the count runs on until the page unmounts.
  const [loads, setLoads] = useState(0);
  // The function that lets a held page go, or null when there is none to release, in which case
  // the button is hidden.
  const [release, setRelease] = useState<(() => void) | null>(null);
  const [isReady, setReady] = useState(false);
  const session = useSession(LOAD_OLDER_SESSION_ID);

  useEffect(() => {
    // The stubs go in first, since the load below already depends on them. `() => next` is needed
    // because React takes a bare function given to a state setter for an updater: it would call
    // `next` at once instead of storing it.
    const takeStubsOut = installLoadOlderStubs(
      { total, delayMs, isHolding },
      { onLoad: () => setLoads((count) => count + 1), onReleaseChange: (next) => setRelease(() => next) },
    );
    const unseed = seedFixtureConversation({
      id: LOAD_OLDER_SESSION_ID,
      seq: total,
      metadata: { machineId: LOAD_OLDER_MACHINE_ID, path: '/fixture' },
    });
    void sync.loadLatestMessages(LOAD_OLDER_SESSION_ID, 'dev-harness').then(() => setReady(true));
    return () => {
      unseed();
      // This must happen while the fake machine still answers: otherwise the app would go on trying to
      // withdraw its subscription there.
      resyncLiveSubscriptions();
      takeStubsOut();
    };
  }, [total, delayMs, isHolding]);

  return (
    <View style={styles.page} testID="load-older-anchor-dev">
      {isReady && session && <ChatList session={session} />}
      <View style={styles.controls}>
        <Text style={styles.loads} testID="load-older-anchor-loads">{`loads=${loads}`}</Text>
        <Button label="stream+3" size="compact" onPress={addTailMessages} testID="load-older-anchor-stream" />
        {release && (
          <Button label="release" size="compact" onPress={release} testID="load-older-anchor-release" />
        )}
      </View>
    </View>
  );
}

/**
 * Adds the messages one at a time, so the store gets three separate updates rather than one batch.
 * `hasOlderMessages` is read anew before each update and handed back unchanged, so that growth at
 * the end doesn't alter whether older pages remain.
 */
function addTailMessages(): void {
  for (let added = 0; added < TAIL_MESSAGES; added++) {
    const { hasOlderMessages } = residentTranscript(LOAD_OLDER_SESSION_ID);
    storage
      .getState()
      .applySessionMessagesLocal(LOAD_OLDER_SESSION_ID, [makeTailMessage()], hasOlderMessages, {
        source: 'network',
        isFirstPage: false,
      });
  }
}

/**
 * The controls float above the list instead of taking space from it. A release button that comes
 * and goes therefore doesn't resize the list, which could itself move the scroll position.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.chat.backdrop },
  controls: {
    position: 'absolute',
    top: ui.space[3],
    right: ui.space[4],
    alignItems: 'flex-end',
    gap: ui.space[2],
  },
  loads: {
    ...ui.type.label,
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
    overflow: 'hidden',
    color: theme.colors.text,
    backgroundColor: theme.colors.surfaceHigh,
  },
}));
