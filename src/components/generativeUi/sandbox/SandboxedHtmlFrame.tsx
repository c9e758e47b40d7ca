/** HTML that the app doesn't trust, behind the walls of the sandbox. What it wants to say waits for the user's word. */
import { memo, useEffect, useLayoutEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { RecentMap } from '@/utils/RecentMap';
import { createFrameSession, type FrameInputs, type PendingConfirmation } from './frameSession';
import { frozeTheApp, noteStart } from './pageStarts';
import { SandboxWebView } from './SandboxWebView';
import { buildSandboxDocument } from './sandboxDocument';
import { readableLine } from './submitEnvelope';
import { TapToRun } from './TapToRun';
import { useSandboxTheme } from './useSandboxTheme';

const SHOWN_DATA_CHARS = 240;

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
  const [isHeld, setHeld] = useState(() => frozeTheApp(pageId));
  if (isHeld) return <TapToRun onPress={() => setHeld(false)} />;
  return <RunningPage {...props} pageId={pageId} />;
});

function RunningPage({
  source,
  title,
  testID,
  pageId,
  ...given
}: SandboxedHtmlFrameProps & { pageId: string }) {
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
          title={title}
          testID={testID}
        />
      </View>
      {pending && (
        <ConfirmBar
          pending={pending}
          canSend={given.deliver !== undefined}
          isSending={delivering}
          onSend={() => void session.send()}
          onCopy={() => void session.copy()}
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

type ConfirmBarProps = {
  pending: PendingConfirmation;
  canSend: boolean;
  isSending: boolean;
  onSend: () => void;
  onCopy: () => void;
  onCancel: () => void;
};

function ConfirmBar({ pending, canSend, isSending, onSend, onCopy, onCancel }: ConfirmBarProps) {
  const { request } = pending;
  return (
    <View style={styles.confirmBar} testID="sandbox-confirm">
      <Text style={[styles.caption, styles.strong]}>{t('inlineUi.confirmTitle')}</Text>
      <Text numberOfLines={6} style={styles.line}>
        {readableLine(request)}
      </Text>
      {request.type === 'submit' && (
        <Text numberOfLines={4} style={styles.data}>
          {`${request.action} · ${cut(JSON.stringify(request.data))}`}
        </Text>
      )}
      {!canSend && <Text style={styles.caption}>{t('inlineUi.noOriginSession')}</Text>}
      <View style={styles.buttons}>
        <Button
          label={t('inlineUi.confirmCancel')}
          variant="secondary"
          size="compact"
          onPress={onCancel}
          testID="sandbox-cancel"
        />
        {canSend ? (
          <Button
            label={t('inlineUi.confirmSend')}
            size="compact"
            loading={isSending}
            onPress={onSend}
            testID="sandbox-send"
          />
        ) : (
          <Button label={t('inlineUi.copyAsPrompt')} size="compact" onPress={onCopy} testID="sandbox-copy" />
        )}
      </View>
    </View>
  );
}

function cut(text: string): string {
  return text.length > SHOWN_DATA_CHARS ? `${text.slice(0, SHOWN_DATA_CHARS)}…` : text;
}

const styles = StyleSheet.create((theme) => ({
  frame: { alignSelf: 'stretch', minWidth: 0 },
  page: { backgroundColor: theme.colors.surface },
  confirmBar: {
    gap: ui.space[2],
    margin: ui.space[3],
    marginTop: ui.space[1],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panelLow,
  },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
  strong: { ...semiBoldText() },
  notice: { paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
  line: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  data: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
