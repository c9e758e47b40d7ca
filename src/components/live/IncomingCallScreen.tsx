/** A call that rings: who calls and why, with a sound, and the two ways out. Dark in every theme. */
import { useEffect, useId } from 'react';
import { Vibration, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PressGuard } from '@/components/ui/PressGuard';
import { Text } from '@/components/ui/Text';
import { loadCallEngine } from '@/live/activeCall';
import { type IncomingCall, shownCaller } from '@/live/incomingCall';
import { answerIncoming, declineIncoming } from '@/live/incomingCalls';
import { useIncomingCall } from '@/live/useIncomingCall';
import { playRingtone } from '@/platform/ringtone';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CallLayer, useIsLowWindow } from './CallLayer';
import { ContactAvatar } from './ContactAvatar';
import { CALL_COLORS, RoundCallButton } from './RoundCallButton';

const BACKGROUND = '#141419';
const TEXT = '#FFFFFF';
const QUIET_TEXT = '#B4B4C0';
const BUTTON_SIZE = 72;
/** Alternating pauses and vibrations. */
const VIBRATION_MS = [0, 800, 1200];

/** Escape and Back must neither answer nor decline. */
const stay = () => {};

export function IncomingCallScreen() {
  const call = useIncomingCall();
  return call && <RingingCall key={call.callUuid} call={call} />;
}

function RingingCall({ call }: { call: IncomingCall }) {
  const name = shownCaller(call.callerName);
  const reasonId = useId();
  const isLow = useIsLowWindow();
  useEffect(ring, []);
  useEffect(loadCallEngine, []);
  return (
    <CallLayer
      backgroundColor={BACKGROUND}
      label={t('i18nLive.incomingName', { name })}
      descriptionId={reasonId}
      onRequestClose={stay}
      testID="incoming-call-screen"
    >
      <View style={[styles.caller, !isLow && styles.callerAtTop]}>
        <ContactAvatar contact={{ name }} size={96} onDark />
        <Text role="heading" numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        <Text style={styles.invite}>{t('i18nLive.invite')}</Text>
        {call.reason && (
          <Text id={reasonId} numberOfLines={3} style={styles.reason} testID="incoming-call-reason">
            {call.reason}
          </Text>
        )}
      </View>
      <PressGuard request={call.callUuid} style={styles.buttons}>
        <RoundCallButton
          icon="call"
          isHangUp
          label={t('i18nLive.decline')}
          background={CALL_COLORS.hangUp}
          color={CALL_COLORS.onButton}
          labelColor={TEXT}
          size={BUTTON_SIZE}
          onPress={() => declineIncoming(call)}
          testID="incoming-call-decline"
        />
        <RoundCallButton
          icon="call"
          label={t('i18nLive.answer')}
          background={CALL_COLORS.answer}
          color={CALL_COLORS.onButton}
          labelColor={TEXT}
          size={BUTTON_SIZE}
          onPress={() => answerIncoming(call)}
          testID="incoming-call-answer"
        />
      </PressGuard>
    </CallLayer>
  );
}

function ring(): () => void {
  const stopSound = playRingtone();
  Vibration.vibrate(VIBRATION_MS, true);
  return () => {
    stopSound();
    Vibration.cancel();
  };
}

const styles = StyleSheet.create({
  caller: {
    flex: 1,
    alignItems: 'center',
    gap: ui.space[2],
    width: '100%',
    maxWidth: ui.content.dialog,
    paddingHorizontal: ui.space[6],
  },
  callerAtTop: { paddingTop: '16%' },
  name: { ...ui.type.display, ...semiBoldText(), marginTop: ui.space[4], textAlign: 'center', color: TEXT },
  invite: { ...ui.type.body, textAlign: 'center', color: QUIET_TEXT },
  reason: { ...ui.type.body, marginTop: ui.space[4], textAlign: 'center', color: TEXT },
  buttons: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    width: '100%',
    maxWidth: 360,
    paddingHorizontal: ui.space[8],
  },
});
