/** Shows a code on a signed-in computer for a phone to scan, and then asks whether to sign that phone in. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { PressGuard } from '@/components/ui/PressGuard';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { revealHidden } from '@/utils/revealHidden';
import { withAccount } from './accountInWords';
import { QrCodeBox } from './QrCodeBox';
import { useHandoffCode } from './useHandoffCode';

type Handoff = ReturnType<typeof useHandoffCode>;

export function HandoffQrPanel({ onDone }: { onDone: () => void }) {
  const handoff = useHandoffCode();
  return (
    <View ref={reveal} aria-live="polite" style={styles.panel} testID="handoff-qr-panel">
      {handoff.state === 'claimed' ? (
        <Confirmation handoff={handoff} />
      ) : handoff.state === 'approved' ? (
        <>
          <Text style={styles.title}>{t('i18nAuth.handoffDone')}</Text>
          <Action label={t('common.ok')} onPress={onDone} />
        </>
      ) : (
        <Code handoff={handoff} onBack={onDone} />
      )}
    </View>
  );
}

/** The panel opens below the row that was pressed, which may be the last one in sight. */
function reveal(panel: unknown): void {
  if (panel instanceof Element) panel.scrollIntoView({ block: 'nearest' });
}

function Code({ handoff: { state, qrData, restart }, onBack }: { handoff: Handoff; onBack: () => void }) {
  const ended = state === 'expired' || state === 'error';
  return (
    <>
      <QrCodeBox data={ended ? null : qrData} testID="handoff-qr-code" />
      <Text style={styles.hint}>
        {t(
          state === 'expired'
            ? 'i18nAuth.handoffExpired'
            : state === 'error'
              ? 'i18nAuth.loginFailed'
              : 'i18nAuth.handoffQrHint',
        )}
      </Text>
      <View style={styles.actions}>
        {ended && <Action label={t('i18nAuth.qrLoginRefresh')} onPress={restart} />}
        <Action label={t('i18nAuth.qrLoginBack')} variant="secondary" onPress={onBack} />
      </View>
    </>
  );
}

function Confirmation({ handoff: { deviceName, decision, decide } }: { handoff: Handoff }) {
  const busy = decision === 'sending';
  return (
    <>
      <View style={styles.words}>
        <Text style={styles.title}>
          {t('i18nAuth.handoffConfirmDevice', {
            device: deviceName ? revealHidden(deviceName) : t('i18nAuth.handoffUnknownDevice'),
          })}
        </Text>
        <Text style={styles.hint}>{withAccount(t('i18nAuth.handoffConfirmHint'))}</Text>
      </View>
      {decision === 'failed' && (
        <FailureText color="textDestructive">{t('i18nAuth.loginFailed')}</FailureText>
      )}
      <PressGuard request={deviceName ?? ''} style={styles.actions}>
        <Action
          label={t('i18nAuth.handoffApprove')}
          loading={busy}
          onPress={() => decide(true)}
          testID="handoff-approve"
        />
        <Action
          label={t('i18nAuth.handoffReject')}
          variant="secondary"
          disabled={busy}
          onPress={() => decide(false)}
          testID="handoff-reject"
        />
      </PressGuard>
    </>
  );
}

function Action(props: ButtonProps) {
  return <Button {...props} focusVisibleRing />;
}

const styles = StyleSheet.create((theme) => ({
  panel: { alignItems: 'center', gap: ui.space[4], padding: ui.space[6] },
  words: { gap: ui.space[1] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text, textAlign: 'center' },
  hint: { ...ui.type.bodySmall, color: theme.colors.textSecondary, textAlign: 'center' },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: ui.space[2] },
}));
