/** The live screen of another computer, with its controls. */
import { router, useLocalSearchParams } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Text } from '@/components/ui/Text';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import type { RemoteControlStartOptions } from '@/sync/ops/remoteControl';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { forgetAskedRemoteControl, wasRemoteControlAsked } from './openRemoteControl';
import { RemoteDesktopViewer } from './RemoteDesktopViewer';
import { RemoteKeyboardField, type RemoteKeyboardHandle } from './RemoteKeyboardField';
import { RemoteSession } from './RemoteSession';
import { RemoteToolbar, ToolButton } from './RemoteToolbar';
import { frames } from './remoteFrames';
import { REMOTE_COLORS } from './remoteLook';
import { remoteStatusKey, remoteStatusLine } from './remoteStatusLine';
import { IDENTITY_VIEWPORT, isZoomed } from './remoteViewport';
import type { InputMode } from './touchRoute';
import { useRemoteClipboard } from './useRemoteClipboard';

const SHORT_ID_CHARS = 8;

export function RemoteControlScreen() {
  const { machineId, mode, targetId, browserSessionId } = useLocalSearchParams<{
    machineId: string;
    mode?: string;
    targetId?: string;
    browserSessionId?: string;
  }>();
  const options: RemoteControlStartOptions = {
    mode: mode === 'view' ? 'view' : 'control',
    targetId,
    browserSessionId,
  };
  // A new page for each machine, so that a late answer of one never shows its picture under another's name.
  const page = JSON.stringify([machineId, options]);
  // Any website can lead here with a link, and must not start anything.
  const [started, setStarted] = useState(() => (wasRemoteControlAsked(machineId) ? page : null));
  useEffect(forgetAskedRemoteControl, []);
  if (started !== page) return <StartQuestion machineId={machineId} onStart={() => setStarted(page)} />;
  return <RemotePage key={page} machineId={machineId} options={options} />;
}

function StartQuestion({ machineId, onStart }: { machineId: string; onStart: () => void }) {
  const title = useMachineTitle(machineId);
  return (
    <View style={[styles.screen, styles.notice]} testID="remote-question">
      <StatusBar style="light" />
      <Text accessibilityRole="header" style={styles.noticeTitle}>
        {title}
      </Text>
      <Text style={styles.hint}>{t('remoteControl.entrySubtitle')}</Text>
      <View style={styles.actions}>
        <ToolButton label={t('remoteControl.close')} onPress={close} />
        <ToolButton
          icon="tv-outline"
          label={t('remoteControl.entryTitle')}
          onPress={onStart}
          testID="remote-start"
        />
      </View>
    </View>
  );
}

function useMachineTitle(machineId: string): string {
  const metadata = useMachine(machineId)?.metadata;
  return metadata?.displayName || metadata?.host || machineId.slice(0, SHORT_ID_CHARS);
}

function RemotePage({ machineId, options }: { machineId: string; options: RemoteControlStartOptions }) {
  const [remote] = useState(() => new RemoteSession(machineId, options));
  useEffect(() => remote.begin(), [remote]);
  const { connection } = remote;
  const { session, startError, gaveUp } = useStore(remote.store);
  const link = useStore(connection.store);
  const title = useMachineTitle(machineId);
  const platform = useMachine(machineId)?.metadata?.platform ?? null;
  const [mode, setMode] = useState<InputMode>('direct');
  const [viewport, setViewport] = useState(IDENTITY_VIEWPORT);
  const keyboard = useRef<RemoteKeyboardHandle>(null);
  const keyboardHeight = useSoftKeyboardHeight(true);
  /** With a mouse there is no on-screen keyboard that needs space, so the physical keyboard can always be used. */
  const hasMouse = useRef(false);
  const clipboard = useRemoteClipboard(connection, link, platform);

  const { state, ended, video, remoteFocus } = link;
  const controlEnabled = session?.mode === 'control' && state === 'connected' && !ended;
  const facts = {
    ...link,
    hasVideo: !!video,
    startFailed: startError !== null,
    mode: session?.mode ?? null,
    showsTab: !!options.targetId,
  };

  const followedFocus = useRef(0);
  useEffect(() => {
    if (!remoteFocus || !controlEnabled || followedFocus.current === remoteFocus.seq) return;
    followedFocus.current = remoteFocus.seq;
    if (remoteFocus.editable) keyboard.current?.focus();
    else if (!hasMouse.current) keyboard.current?.blur();
  }, [remoteFocus, controlEnabled]);

  const copy = () => {
    if (controlEnabled) connection.clipboardGet(true);
  };
  const paste = () => {
    if (controlEnabled) void clipboard.paste();
  };

  return (
    <View style={[styles.screen, { paddingBottom: keyboardHeight }]} testID="remote-screen">
      <StatusBar style="light" />
      <RemoteToolbar
        title={title}
        status={remoteStatusLine(facts)}
        mode={mode}
        zoomed={isZoomed(viewport)}
        onSwitchMode={() => setMode(mode === 'direct' ? 'trackpad' : 'direct')}
        onResetZoom={() => setViewport(IDENTITY_VIEWPORT)}
        onKeyboard={() => keyboard.current?.focus()}
        onKey={(key) => connection.send(frames.key([key]))}
        onCopy={copy}
        onPaste={paste}
        onEnd={() => {
          if (remote.end()) close();
        }}
      />
      <RemoteKeyboardField
        ref={keyboard}
        label={t('remoteControl.keyboard')}
        enabled={controlEnabled}
        send={connection.send}
        onCopy={copy}
        onPaste={paste}
      />
      {startError !== null ? (
        <View style={styles.notice} testID="remote-start-failed">
          <Text style={styles.noticeTitle}>{t('remoteControl.startFailed')}</Text>
          <Text style={styles.hint}>{failureWords(startError)}</Text>
          <ToolButton icon="refresh" label={t('remoteControl.retry')} onPress={remote.start} />
        </View>
      ) : (
        <View style={styles.body}>
          <RemoteDesktopViewer
            connection={connection}
            video={video}
            mode={mode}
            controlEnabled={controlEnabled}
            viewport={viewport}
            onViewportChange={setViewport}
            onMousePress={() => {
              hasMouse.current = true;
              keyboard.current?.focus();
            }}
          />
          {ended || gaveUp ? (
            <View style={[styles.layer, styles.dimmed]} testID="remote-lost">
              <Text style={styles.noticeTitle}>
                {t(gaveUp ? 'remoteControl.statusEnded' : 'remoteControl.statusReconnecting')}
              </Text>
              {link.error && <Text style={styles.hint}>{failureWords(link.error)}</Text>}
              <View style={styles.actions}>
                <ToolButton icon="refresh" label={t('remoteControl.retry')} onPress={remote.restart} />
                <ToolButton label={t('remoteControl.close')} onPress={close} />
              </View>
            </View>
          ) : (
            !video && (
              <View style={[styles.layer, styles.passive]}>
                <ActivityIndicator color={REMOTE_COLORS.status} />
                <Text style={styles.hint}>{t(remoteStatusKey(facts))}</Text>
                {link.error && <Text style={styles.hint}>{failureWords(link.error)}</Text>}
              </View>
            )
          )}
        </View>
      )}
    </View>
  );
}

function close(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: REMOTE_COLORS.behindPicture },
  body: { flex: 1 },
  notice: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
  },
  layer: {
    ...StyleSheet.absoluteFillObject,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
  },
  passive: { pointerEvents: 'none' },
  dimmed: { backgroundColor: REMOTE_COLORS.dim },
  noticeTitle: { ...ui.type.body, textAlign: 'center', color: REMOTE_COLORS.title },
  hint: {
    ...ui.type.secondary,
    maxWidth: ui.content.dialog,
    textAlign: 'center',
    color: REMOTE_COLORS.status,
  },
  actions: { flexDirection: 'row', gap: ui.space[3] },
});
