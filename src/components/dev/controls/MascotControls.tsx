import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { NO_BADGE } from '@/attention/decisionViews';
import { WobbaGlassHeader } from '@/components/conversation/header/WobbaGlassHeader';
import { WobbaMemoryAction } from '@/components/conversation/header/WobbaGlassRight';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { Text } from '@/components/ui/Text';
import { WobbaAvatar } from '@/components/wobba/WobbaAvatar';
import { WobbaFace, WobbaFaceStateContext } from '@/components/wobba/WobbaFace';
import { WobbaMascot } from '@/components/wobba/WobbaMascot';
import type { WobbaAvatarState } from '@/sync/personas/avatarState';
import { WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

const STATES: readonly WobbaAvatarState[] = ['idle', 'working', 'waiting'];
const WAITING = { count: 2, tone: 'active', ring: true } as const;
const SHELVED = { count: 120, tone: 'later', ring: false } as const;

export function MascotControls() {
  return (
    <ControlSection title="Mascots">
      {STATES.map((state) => (
        <ControlRow key={state} label={state}>
          {WOBBA_COLORS.map((color) => (
            <WobbaMascot key={color} color={color} size={56} state={state} />
          ))}
        </ControlRow>
      ))}
      {[56, 24, 18, 14].map((size) => (
        <ControlRow key={size} label={`still, ${size} points`}>
          {WOBBA_COLORS.map((color) => (
            <WobbaMascot key={color} color={color} size={size} animate={false} />
          ))}
        </ControlRow>
      ))}
      <ControlRow label="in lists: at rest, at work, waiting, shelved">
        {[10, 25, 37].map((size) =>
          STATES.map((state) => (
            <WobbaAvatar
              key={size + state}
              color={WOBBA_COLORS[5]}
              badge={state === 'waiting' ? WAITING : NO_BADGE}
              size={size}
              state={state}
            />
          )),
        )}
        <WobbaAvatar color={WOBBA_COLORS[5]} badge={SHELVED} size={37} />
      </ControlRow>
      <ControlRow label="faces">
        {STATES.map((state) => (
          <WobbaFaceStateContext key={state} value={state}>
            {[32, 60, 96].map((size) => (
              <WobbaFace key={size} name="Ada" color={WOBBA_COLORS[8]} size={size} />
            ))}
          </WobbaFaceStateContext>
        ))}
      </ControlRow>
      <ControlRow label="glass">
        {WOBBA_COLORS.slice(0, 6).map((color) => (
          <WobbaMascot key={color} color={color} size={56} />
        ))}
        <GlassSurface style={styles.glass}>
          <Text>What lies beneath shows through</Text>
        </GlassSurface>
      </ControlRow>
      {[true, false].map((compact) => (
        <View key={String(compact)} style={styles.header}>
          <WobbaGlassHeader
            name="Ada"
            workdirLabel="garden"
            color={WOBBA_COLORS[0]}
            compact={compact}
            alert
            memoryBadge="new"
            onProfilePress={() => {}}
            right={<WobbaMemoryAction onPress={() => {}} badge="failed" />}
          />
        </View>
      ))}
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  glass: {
    position: 'absolute',
    left: ui.space[8],
    padding: ui.space[3],
    borderRadius: ui.radius.pill,
  },
  header: {
    height: 160,
    borderRadius: ui.radius.card,
    overflow: 'hidden',
    backgroundColor: theme.colors.surfacePressed,
  },
}));
