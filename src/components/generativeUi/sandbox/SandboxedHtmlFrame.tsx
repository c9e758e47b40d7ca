/** Untrusted HTML in the sandbox. Its messages to the agent need the user's confirmation. */
import { memo, use, useEffect, useLayoutEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { Text } from '@/components/ui/Text';
import type { StopReason } from '@/platform/useFramedPage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { RecentMap } from '@/utils/RecentMap';
import { UnfinishedPage } from '../pieces/BlockNotice';
import { TextIsFinal } from '../textIsFinal';
import { ConfirmBar } from './ConfirmBar';
import { createFrameSession, type FrameInputs } from './frameSession';
import { frozeTheApp, noteFreeze, noteStart } from './pageStarts';
import { SandboxWebView } from './SandboxWebView';
import { buildSandboxDocument } from './sandboxDocument';
import { pageIdOf } from './submitEnvelope';
import { TapToRun } from './TapToRun';
import { useSandboxTheme } from './useSandboxTheme';

/** The last height of each page, so that a page that comes back into view has it at once. */
const heights = new RecentMap<string, number>(100);

export type SandboxedHtmlFrameProps = Omit<FrameInputs, 'theme'> & {
  source: string;
  /** The name of the page for screen readers. The frame itself shows no title. */
  title?: string;
  testID?: string;
};

export const SandboxedHtmlFrame = memo(function SandboxedHtmlFrame(props: SandboxedHtmlFrameProps) {
  const pageId = pageIdOf(props.submitSource);
  const [runs, setRuns] = useState(() => !frozeTheApp(pageId));
  const [stoppedFor, setStoppedFor] = useState<StopReason | null>(null);
  if (!use(TextIsFinal)) return <UnfinishedPage source={props.source} />;
  if (!runs) return <TapToRun stoppedFor={stoppedFor} onPress={() => setRuns(true)} />;
  const stop = (reason: StopReason) => {
    noteFreeze(pageId);
    setStoppedFor(reason);
    setRuns(false);
  };
  return <RunningPage {...props} pageId={pageId} onStop={stop} />;
});

function RunningPage({
  source,
  title,
  testID,
  pageId,
  onStop,
  ...given
}: SandboxedHtmlFrameProps & { pageId: string; onStop: (reason: StopReason) => void }) {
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
  // A later change of the theme is posted to the page, which would lose its state if it were reloaded.
  const [page, setPage] = useState({ source, isInline, theme });
  if (page.source !== source || page.isInline !== isInline) setPage({ source, isInline, theme });
  const document = buildSandboxDocument(page.source, {
    nonce: session.nonce,
    theme: page.theme,
    autoResize: page.isInline,
    applyWidgetChrome: page.isInline,
  });

  return (
    <View
      style={[styles.frame, !isInline && styles.whole]}
      onLayout={({ nativeEvent }) => session.noteWidth(nativeEvent.layout.width)}
    >
      <View style={isInline ? { height } : styles.page}>
        <SandboxWebView
          ref={(view) => session.connect(view)}
          document={document}
          onMessage={(message) => void session.receive(message)}
          onGesture={session.noteGesture}
          onStart={session.noteStart}
          onLeave={session.noteLeaving}
          onStop={onStop}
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
  whole: { flex: 1, minHeight: 0 },
  page: { flex: 1, minHeight: 0, backgroundColor: theme.colors.surface },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  notice: { paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
}));
