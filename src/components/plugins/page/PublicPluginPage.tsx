/**
 * A plugin's page that may read parts of a conversation, once the user has allowed exactly this document. It can only
 * run scripts, and reaches its machine only through the app.
 */
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { IFRAME_SANDBOX, walledDocument } from '@/components/generativeUi/sandbox/pageWalls';
import { STOP_TEXTS } from '@/components/generativeUi/sandbox/TapToRun';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { PressGuard } from '@/components/ui/PressGuard';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { TextSlots } from '@/components/ui/TextSlots';
import { useFramedPage } from '@/platform/useFramedPage';
import { t } from '@/text';
import { uiFailureText } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { isJsonObject } from '@/utils/json';
import type { PublicPageAddress, PublicPageProposal } from './publicPageBroker';
import { createPublicPageSession, type PublicPageSession } from './publicPageSession';

/** Allows the page to read the text with which the agent's tasks end. */
const OUTPUTS_CAPABILITY = 'sessions.outputs.v1';

const FRAME_HEIGHT = 300;
const FRAME_STYLE: CSSProperties = {
  display: 'block',
  border: 0,
  borderRadius: ui.radius.card,
  width: '100%',
  height: FRAME_HEIGHT,
};

export function PublicPluginPage({ machineId, pluginId, pageId, sessionId }: PublicPageAddress) {
  const [session, setSession] = useState<PublicPageSession | null>(null);
  useEffect(() => {
    const opened = createPublicPageSession({ machineId, pluginId, pageId, sessionId });
    setSession(opened);
    void opened.prepare();
    return opened.close;
  }, [machineId, pluginId, pageId, sessionId]);
  return session && <SessionView session={session} />;
}

function SessionView({ session }: { session: PublicPageSession }) {
  const shown = useStore(session.state);
  switch (shown.phase) {
    case 'preparing':
      return <CenteredNotice hint={t('publicPage.preparing')} />;
    case 'ended':
      return <CenteredNotice icon={null} hint={uiFailureText(shown.failure)} />;
    case 'active':
      return <ApprovedPage session={session} document={shown.document} />;
    case 'consent':
      return (
        <Surface tone="muted" padding={5} style={styles.consent}>
          <Consent proposal={shown.proposal} />
          <PressGuard request={shown.proposal} style={styles.buttons}>
            <Button
              label={t('publicPage.approve')}
              loading={shown.isApproving}
              onPress={() => void session.approve()}
              testID="public-page-approve"
            />
            <Button
              label={t('publicPage.deny')}
              variant="secondary"
              onPress={session.deny}
              testID="public-page-deny"
            />
          </PressGuard>
        </Surface>
      );
  }
}

function Consent({ proposal: request }: { proposal: PublicPageProposal }) {
  const { pluginId: plugin, pageId: page, sessionId: session, workdir, documentEpoch, digest } = request;
  const { capabilities, expiresAt } = request.proposal;
  const readsOutputs = capabilities.includes(OUTPUTS_CAPABILITY);
  return (
    <View style={styles.lines}>
      <Text style={styles.question}>{t('publicPage.readConsent', { plugin, page, session })}</Text>
      <Text style={[styles.line, styles.exact]}>{workdir}</Text>
      <Text style={styles.line}>
        {t('common.labelled', {
          label: t('publicPage.capabilities'),
          value: t('common.list', { labels: capabilities }),
        })}
      </Text>
      <Text style={[styles.line, readsOutputs && styles.warning]}>
        {t(readsOutputs ? 'publicPage.outputWarning' : 'publicPage.outputNotAuthorized')}
      </Text>
      <Text style={styles.line}>
        {t('common.labelled', { label: t('publicPage.expires'), value: utcTime(expiresAt) })}
      </Text>
      <Text style={styles.line}>
        {t('common.labelled', { label: t('publicPage.document'), value: documentEpoch })}
      </Text>
      <Text style={styles.line}>
        <TextSlots
          text={t('common.labelled', { label: t('publicPage.digest'), value: '{digest}' })}
          slots={{ digest: <Text style={styles.exact}>{digest}</Text> }}
        />
      </Text>
    </View>
  );
}

function ApprovedPage({ session, document }: { session: PublicPageSession; document: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const { key, isStopped } = useFramedPage(frame, {
    onMessage: ({ data, ports }) => {
      if (isJsonObject(data) && '__norvoBootstrap' in data) session.offer(data.__norvoBootstrap, ports);
    },
    onStop: (reason) => session.stop(STOP_TEXTS[reason]),
  });
  if (isStopped) return null;

  return (
    <View style={styles.active}>
      <Button
        label={t('publicPage.revoke')}
        variant="secondary"
        size="compact"
        onPress={session.revoke}
        style={styles.revoke}
        testID="public-page-revoke"
      />
      <iframe
        ref={frame}
        // What it reads in the conversation must not leave the device.
        srcDoc={walledDocument(document, key)}
        sandbox={IFRAME_SANDBOX}
        referrerPolicy="no-referrer"
        onLoad={session.noteLoad}
        title={t('publicPage.frameTitle')}
        data-testid="public-page"
        style={FRAME_STYLE}
      />
    </View>
  );
}

/** Shows UTC, in which the machine measures the time. */
function utcTime(seconds: number): string {
  const time = new Date(seconds * 1000);
  return Number.isNaN(time.getTime()) ? String(seconds) : time.toISOString();
}

const styles = StyleSheet.create((theme) => ({
  consent: {
    maxWidth: ui.content.dialogWide,
    marginVertical: ui.space[4],
    // The digest is one long word, which would widen a centred card beyond a narrow window.
    width: '92%',
    marginHorizontal: 'auto',
    gap: ui.space[5],
  },
  lines: { gap: ui.space[2] },
  question: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  line: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  exact: { ...Typography.mono() },
  warning: { color: theme.colors.text },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: ui.space[2] },
  active: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: ui.content.wide,
    minHeight: FRAME_HEIGHT,
    gap: ui.space[3],
    padding: ui.space[4],
  },
  revoke: { alignSelf: 'flex-end' },
}));
