/** The running call: its screen, or the bubble that this is shrunk to. */
import { useId } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { OverDialogs } from '@/components/ui/OverDialogs';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { useNowTicker } from '@/hooks/useNowTicker';
import { hangup, setMinimized, toggleMic, toggleRoute } from '@/live/activeCall';
import { routeSupported } from '@/live/callRoutes';
import { formatDuration } from '@/live/formatDuration';
import { shownCaller } from '@/live/incomingCall';
import { useActiveCall } from '@/live/useActiveCall';
import { useIncomingCall } from '@/live/useIncomingCall';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CallLayer, useIsLowWindow } from './CallLayer';
import { ContactAvatar } from './ContactAvatar';
import { LiveVoiceOverlay } from './LiveVoiceOverlay';
import { CALL_COLORS } from './RoundCallButton';

export function LiveCallScreen() {
  const { groupped } = useUnistyles().theme.colors;
  const call = useActiveCall();
  const ringing = useIncomingCall();
  const isLow = useIsLowWindow();
  const titleId = useId();
  if (!call) return null;
  const { contact, phase, level, micOn, route, minimized, startedAt } = call;
  if (minimized) return ringing ? null : <CallBubble startedAt={startedAt} />;

  return (
    <CallLayer
      backgroundColor={groupped.background}
      titleId={titleId}
      onRequestClose={() => setMinimized(true)}
      testID="live-call-screen"
    >
      <View style={[styles.bar, isLow && styles.barAtSide]}>
        <IconButton
          icon="contract-outline"
          label={t('i18nLive.minimizeCall')}
          size={24}
          hitSlop={12}
          onPress={() => setMinimized(true)}
          testID="live-call-minimize"
        />
      </View>
      <View style={isLow ? styles.half : styles.upperPart}>
        <CallHeading name={contact.name} startedAt={startedAt} titleId={titleId} />
      </View>
      <View style={isLow ? styles.half : styles.lowerPart}>
        <LiveVoiceOverlay
          phase={phase}
          level={level}
          micOn={micOn}
          {...(routeSupported && { route, onToggleRoute: toggleRoute })}
          onToggleMic={toggleMic}
          onHangUp={() => void hangup()}
        />
      </View>
    </CallLayer>
  );
}

/** A component of its own, because the level of the voices changes many times a second. */
function CallHeading({
  name,
  startedAt,
  titleId,
}: {
  name: string;
  startedAt: number | null;
  titleId: string;
}) {
  const status = useCallStatus(startedAt);
  const shownName = shownCaller(name);
  return (
    <View style={styles.heading}>
      <ContactAvatar contact={{ name: shownName }} size={88} />
      <Text role="heading" id={titleId} numberOfLines={2} style={styles.name}>
        {shownName}
      </Text>
      <Text style={styles.status} testID="live-call-status">
        {status}
      </Text>
    </View>
  );
}

function CallBubble({ startedAt }: { startedAt: number | null }) {
  const { top, right } = useSafeAreaInsets();
  const headerHeight = useHeaderHeight();
  const status = useCallStatus(startedAt);
  return (
    <OverDialogs>
      <PlainPressable
        accessibilityLabel={t('i18nLive.expandCall')}
        onPress={() => setMinimized(false)}
        // The header's buttons stay in reach.
        style={[styles.bubble, { top: top + headerHeight + ui.space[2], right: right + ui.space[3] }]}
        testID="live-call-bubble"
      >
        <Icon name="call" size={16} color={CALL_COLORS.onButton} />
        <Text style={styles.bubbleText}>{status}</Text>
      </PlainPressable>
    </OverDialogs>
  );
}

function useCallStatus(startedAt: number | null): string {
  const now = useNowTicker(startedAt !== null);
  if (startedAt === null) return t('i18nLive.calling');
  return formatDuration(Math.max(0, Math.floor((now - startedAt) / 1000)));
}

const styles = StyleSheet.create((theme) => ({
  bar: { alignSelf: 'stretch', flexDirection: 'row', paddingHorizontal: ui.space[3] },
  barAtSide: { alignSelf: 'flex-start' },
  half: { flex: 1, maxHeight: '100%' },
  upperPart: { flexGrow: 1, justifyContent: 'center', maxWidth: '100%' },
  lowerPart: { flexShrink: 1 },
  heading: {
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[6],
  },
  name: {
    ...ui.type.display,
    ...semiBoldText(),
    marginTop: ui.space[3],
    textAlign: 'center',
    color: theme.colors.text,
  },
  status: { ...ui.type.body, fontVariant: ['tabular-nums'], color: theme.colors.textSecondary },
  bubble: {
    position: 'absolute',
    zIndex: 10_000,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    backgroundColor: CALL_COLORS.answer,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.24)',
  },
  bubbleText: {
    ...ui.type.label,
    ...semiBoldText(),
    fontVariant: ['tabular-nums'],
    color: CALL_COLORS.onButton,
  },
}));
