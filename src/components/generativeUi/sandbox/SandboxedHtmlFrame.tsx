/** Untrusted HTML in the sandbox. Its messages to the agent need the user's confirmation. */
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
import { fieldsOf, keepFields } from './pageFields';
import { frozeTheApp, noteFreeze, noteStart } from './pageStarts';
import { SandboxWebView } from './SandboxWebView';
import { buildSandboxDocument } from './sandboxDocument';
import { pageIdOf } from './submitEnvelope';
import { TapToRun } from './TapToRun';
import { useSandboxTheme } from './useSandboxTheme';

/** The last height of each page, so that a page that comes back into view has it at once. */
const heights = new RecentMap<string, number>(100);

export type SandboxedHtmlFrameProps = Omit<FrameInputs, 'theme' | 'onFields'> & {
  source: string;
  /** Keeps what the user fills in for the next time. Only for a page whose `submitSource` names its content too. */
  keepsFields?: boolean;
  /** The name of the page for screen readers. The frame itself shows no title. */
  title?: string;
  testID?: string;
};

export const SandboxedHtmlFrame = memo(function SandboxedHtmlFrame(props: SandboxedHtmlFrameProps) {
  const pageId = pageIdOf(props.submitSource);
  const [stoppedBecause, setStoppedBecause] = useState<'frozeTheApp' | 'floodsTheApp' | null>(() =>
    frozeTheApp(pageId) ? 'frozeTheApp' : null,
  );
  if (stoppedBecause)
    return (
      <TapToRun wasStopped={stoppedBecause === 'floodsTheApp'} onPress={() => setStoppedBecause(null)} />
    );
  const stop = () => {
    noteFreeze(pageId);
    setStoppedBecause('floodsTheApp');
  };
  return <RunningPage {...props} pageId={pageId} onFlood={stop} />;
});

function RunningPage({
  source,
  title,
  testID,
  pageId,
  keepsFields = false,
  onFlood,
  ...given
}: SandboxedHtmlFrameProps & { pageId: string; onFlood: () => void }) {
  useLayoutEffect(() => noteStart(pageId), [pageId]);
  const theme = useSandboxTheme();
  const [fields] = useState(() => (keepsFields ? fieldsOf(pageId) : undefined));
  const inputs: FrameInputs = {
    ...given,
    theme,
    onFields: (filledIn) => keepsFields && keepFields(pageId, filledIn),
  };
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
    fields,
  });

  return (
    <View style={styles.frame} onLayout={({ nativeEvent }) => session.noteWidth(nativeEvent.layout.width)}>
      <View style={[{ height }, !isInline && styles.page]}>
        <SandboxWebView
          ref={(view) => session.connect(view)}
          document={document}
          onMessage={(message) => void session.receive(message)}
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
