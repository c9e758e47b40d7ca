/** HTML that the app doesn't trust, behind the walls of the sandbox. What it wants to say waits for the user's word. */
import { memo, useEffect, useLayoutEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { RecentMap } from '@/utils/RecentMap';
import { ConfirmBar } from './ConfirmBar';
import { createFrameSession, type FrameInputs } from './frameSession';
import { frozeTheApp, noteFreeze, noteStart } from './pageStarts';
import { SandboxWebView } from './SandboxWebView';
import { buildSandboxDocument } from './sandboxDocument';
import { TapToRun } from './TapToRun';
import { useSandboxTheme } from './useSandboxTheme';

/** By page, so that one that comes back into view takes its place at once. */
const heights = new RecentMap<string, number>(100);

export type SandboxedHtmlFrameProps = Omit<FrameInputs, 'theme'> & {
  source: string;
  /** What a screen reader calls the page. The frame shows no title itself. */
  title?: string;
  testID?: string;
};

export const SandboxedHtmlFrame = memo(function SandboxedHtmlFrame(props: SandboxedHtmlFrameProps) {
  const pageId = JSON.stringify(props.submitSource);
  const [held, setHeld] = useState<'frozeTheApp' | 'floodsTheApp' | null>(() =>
    frozeTheApp(pageId) ? 'frozeTheApp' : null,
  );
  if (held) return <TapToRun wasStopped={held === 'floodsTheApp'} onPress={() => setHeld(null)} />;
  const stop = () => {
    noteFreeze(pageId);
    setHeld('floodsTheApp');
  };
  return <RunningPage {...props} pageId={pageId} onFlood={stop} />;
});

function RunningPage({
  source,
  title,
  testID,
  pageId,
  onFlood,
  ...given
}: SandboxedHtmlFrameProps & { pageId: string; onFlood: () => void }) {
  useLayoutEffect(() => noteStart(pageId), [pageId]);
  const theme = useSandboxTheme();
  const inputs: FrameInputs = { ...given, theme };
  const [session] = useState(() =>
    createFrameSession({ ...inputs, height: given.height ?? heights.peek(pageId) }),
  );
  useLayoutEffect(() => session.update(inputs));
  const { height, pending, notice, delivering } = useStore(session.state);
  useEffect(() => heights.set(pageId, height), [pageId, height]);

  const isInline = given.mode === 'inline';
  // A theme that changes later is told to the page, which would lose its state if it were loaded anew.
  const [page, setPage] = useState({ source, isInline, theme });
  if (page.source !== source || page.isInline !== isInline) setPage({ source, isInline, theme });
  const document = buildSandboxDocument(page.source, {
    nonce: session.nonce,
    theme: page.theme,
    autoResize: page.isInline,
    applyWidgetChrome: page.isInline,
  });

  return (
    <View style={styles.frame} onLayout={({ nativeEvent }) => session.noteWidth(nativeEvent.layout.width)}>
      <View style={[{ height }, !isInline && styles.page]}>
        <SandboxWebView
          ref={(view) => session.connect(view)}
          document={document}
          onMessage={(text) => void session.hear(text)}
          onGesture={session.noteGesture}
          onStart={session.noteStart}
          onLeave={session.noteLeaving}
          onFlood={onFlood}
          title={title}
          testID={testID}
        />
      </View>
      {pending && (
        <ConfirmBar
          pending={pending}
          canSend={given.deliver !== undefined}
          isSending={delivering}
          onSend={(shown) => void session.send(shown)}
          onCopy={(shown) => void session.copy(shown)}
          onCancel={session.cancel}
        />
      )}
      {notice && (
        <Text style={[styles.caption, styles.notice]} accessibilityLiveRegion="polite">
          {t(notice)}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { alignSelf: 'stretch', minWidth: 0 },
  page: { backgroundColor: theme.colors.surface },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  notice: { paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
}));
