/**
 * Lies over the window for a moment after a call's screen has gone. A second tap on its buttons, or one that comes just
 * after the caller gave up, would otherwise press what was beneath, such as the composer's buttons.
 */
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OverDialogs } from '@/components/ui/OverDialogs';
import { useBriefly } from '@/hooks/useBriefly';

const SHIELD_MS = 400;

export function PressShield({ callScreen }: { callScreen: 'ringing' | 'running' | null }) {
  const [isUp, setIsUp] = useBriefly<true>(SHIELD_MS);
  const raise = useEffectEvent(() => setIsUp(true));
  useEffect(() => {
    if (callScreen) return () => raise();
  }, [callScreen]);
  if (!isUp) return null;
  return (
    <OverDialogs>
      <View aria-hidden style={styles.shield} />
    </OverDialogs>
  );
}

const styles = StyleSheet.create({
  shield: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, zIndex: 10_000 },
});
