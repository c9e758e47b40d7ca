/** Shows that agents are controlling this computer's desktop, with an emergency stop. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { OverDialogs } from '@/components/ui/OverDialogs';
import { Text } from '@/components/ui/Text';
import { runAction } from '@/hooks/useAction';
import { useNowTicker } from '@/hooks/useNowTicker';
import { apiSocket } from '@/sync/apiSocket';
import { useLocalMachineId, useMachineSnapshot } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import {
  type DesktopClaim,
  desktopClaimBannerLines,
  desktopClaimText,
  readDesktopClaim,
} from './desktopClaim';

/** These colours are the same in every theme. */
const COLORS = { banner: '#C2410C', button: '#7F1D1D', text: '#FFFFFF' };

export function DesktopClaimBanner() {
  const machineId = useLocalMachineId();
  const claim = readDesktopClaim(useMachineSnapshot(machineId)?.desktopClaim);
  // The key gives each stop a new clock: one that was paused would start its countdown from an old time.
  return machineId && claim ? (
    <Claim key={claim.cooldownUntilMs} machineId={machineId} claim={claim} />
  ) : null;
}

function Claim({ machineId, claim }: { machineId: string; claim: DesktopClaim }) {
  const { top } = useSafeAreaInsets();
  const [isShown, setShown] = useState(true);
  const lines = desktopClaimBannerLines(claim, useNowTicker(isShown));
  const hasLines = lines.length > 0;
  useEffect(() => setShown(hasLines), [hasLines]);
  if (!hasLines) return null;

  // Only the machine's next snapshot confirms the stop. Until then, the button can be pressed again.
  const stop = () => void runAction(() => apiSocket.machineRPC(machineId, 'desktop-claim-estop', {}));
  return (
    <OverDialogs>
      <View pointerEvents="box-none" style={[styles.place, { top: top + ui.space[2] }]}>
        <View style={styles.banner} testID="desktop-claim-banner">
          <Icon name="desktop-outline" size={18} color={COLORS.text} />
          <View style={styles.lines}>
            {lines.map((line) => (
              <Text
                key={line.kind === 'driving' ? `${line.holder.sessionId} ${line.holder.app}` : line.kind}
                accessibilityRole={line.kind === 'driving' ? 'alert' : undefined}
                style={styles.line}
              >
                {desktopClaimText(line)}
              </Text>
            ))}
          </View>
          {claim.holders.length > 0 && (
            <Button
              label={t('storage.desktopClaimStop')}
              size="compact"
              onPress={stop}
              style={styles.button}
              textStyle={styles.line}
            />
          )}
        </View>
      </View>
    </OverDialogs>
  );
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: ui.space[2],
    right: ui.space[2],
    zIndex: 10_000,
    alignItems: 'center',
  },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    maxWidth: 640,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.card,
    backgroundColor: COLORS.banner,
  },
  lines: { flexShrink: 1 },
  line: { ...semiBoldText(), fontSize: 13, lineHeight: 18, color: COLORS.text },
  button: { backgroundColor: COLORS.button },
});
