/** Fetches the page of a plugin from its machine and shows it, with a bridge to the plugin. */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TapToRun } from '@/components/generativeUi/sandbox/TapToRun';
import { useSandboxTheme } from '@/components/generativeUi/sandbox/useSandboxTheme';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { onDemand } from '@/components/ui/onDemand';
import { FailureText } from '@/components/ui/StatusText';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { PageWebView, type PageWebViewHandle } from '@/platform/PageWebView';
import type { StopReason } from '@/platform/useFramedPage';
import { fetchPluginPage } from '@/sync/hostPlugins/pluginPage';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import { getCurrentLanguage, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { ContentModal } from '../ContentModal';
import type { PluginPageHostProps } from './PluginPageHost';
import { createPluginPageBridge, type PluginPageBridge } from './pluginPageBridge';

const SecureInputPrompt = onDemand(
  async () => (await import('@/components/decisions/secret/SecureInputPrompt')).SecureInputPrompt,
);

type SecureInputCompletion = Parameters<PluginPageBridge['noteSecureInput']>[0];

const EMBEDDED_HEIGHT = 360;

type PageProps = Omit<PluginPageHostProps, 'publicSessionId'>;

export function PluginPageHostNative({ visible, embedded = false, title, ...page }: PageProps) {
  if (!visible) return null;
  const { machineId, pluginId, ownerSessionId, contextParams, allowedMethods } = page;
  // The key is made of values: callers pass new objects at every render, and another key reloads the page.
  const key = JSON.stringify([machineId, pluginId, page.page, ownerSessionId, contextParams, allowedMethods]);
  const shownTitle = title || t('plugins.title');
  const content = <PluginPage key={key} {...page} title={shownTitle} />;
  if (embedded) return <View style={styles.embedded}>{content}</View>;
  return (
    <ContentModal title={shownTitle} onClose={page.onClose}>
      {content}
    </ContentModal>
  );
}

function PluginPage({
  onClose,
  machineId,
  pluginId,
  page = 'index',
  ownerSessionId,
  allowedMethods,
  contextParams,
  title,
}: Omit<PageProps, 'visible' | 'embedded'>) {
  const theme = useSandboxTheme();
  const view = useRef<PageWebViewHandle>(null);
  const bridge = useRef<PluginPageBridge>(null);
  const missed = useRef<SecureInputCompletion | null>(null);
  const [starts, setStarts] = useState(0);
  const [secret, setSecret] = useState<SecureInputRequest | null>(null);
  const [stoppedFor, setStoppedFor] = useState<StopReason | null>(null);
  const { data: html, error } = useKeyedLoad(
    [machineId, pluginId, page, ownerSessionId ?? null],
    () => fetchPluginPage({ machineId, pluginId, page, ownerSessionId }),
    { deadlineMs: null, isLasting: true },
  );

  const start = () => {
    setStarts((count) => count + 1);
    bridge.current?.close();
    bridge.current = createPluginPageBridge({
      machineId,
      pluginId,
      ownerSessionId,
      allowedMethods,
      contextParams,
      theme,
      locale: getCurrentLanguage(),
      post: (text) => view.current?.post(text),
      askSecret: setSecret,
      openSession: (sessionId) => {
        onClose();
        openConversation(sessionId, { machineId });
      },
    });
  };
  const noteSecret = (completion: SecureInputCompletion) => {
    if (bridge.current) bridge.current.noteSecureInput(completion);
    else missed.current = completion;
  };
  const stop = (reason: StopReason) => {
    bridge.current?.close();
    setSecret(null);
    setStoppedFor(reason);
  };
  useEffect(() => () => bridge.current?.close(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page that has started again can receive it
  useEffect(() => {
    if (missed.current) bridge.current?.noteSecureInput(missed.current);
    missed.current = null;
  }, [starts]);
  useEffect(() => bridge.current?.noteTheme(theme), [theme]);

  if (error) {
    return (
      <View style={styles.center}>
        <FailureText>{failureWords(error)}</FailureText>
      </View>
    );
  }
  if (html === undefined) {
    return (
      <View style={styles.center}>
        <ActivityIndicator />
      </View>
    );
  }
  if (stoppedFor) {
    return (
      <View style={styles.center}>
        <TapToRun stoppedFor={stoppedFor} onPress={() => setStoppedFor(null)} />
      </View>
    );
  }
  return (
    <>
      <PageWebView
        ref={view}
        source={{ html }}
        onStart={start}
        onMessage={(message) => void bridge.current?.handleMessage(message)}
        onStop={stop}
        title={title}
        testID="plugin-page"
      />
      {secret && (
        <SecureInputPrompt
          request={secret}
          machineId={machineId}
          pluginId={pluginId}
          onClose={() => setSecret(null)}
          onCompleted={noteSecret}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  embedded: {
    height: EMBEDDED_HEIGHT,
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    overflow: 'hidden',
  },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: ui.space[6] },
}));
