/** The mascot in every state, colour and size, on dark and light backgrounds, and in a long list. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { WobbaMascot } from '@/components/wobba/WobbaMascot';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import type { WobbaAvatarState } from '@/sync/personas/avatarState';
import { WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import { ui } from '@/theme/sizeTokens';

const STATES: readonly WobbaAvatarState[] = ['working', 'idle', 'waiting'];
const STAGES = [
  { name: 'dark', color: '#141416' },
  { name: 'light', color: '#F2F2F5' },
] as const;
const ROWS = Array.from({ length: 40 }, (_, index) => ({
  color: WOBBA_COLORS[index % WOBBA_COLORS.length],
  state: STATES[index % STATES.length] ?? 'idle',
  background: index % 2 ? STAGES[0].color : '#1C1C1E',
}));
const TINY = 14;

export function WobbaMascotDev() {
  const [state, setState] = useState<WobbaAvatarState>('working');
  const [isStatic, setStatic] = useState(false);
  const [colorIndex, setColorIndex] = useState(0);
  const reduceMotion = useReduceMotion();
  const look = { state, animate: !isStatic };
  return (
    <ScreenScroll style={styles.page} contentContainerStyle={styles.content}>
      <View style={styles.choices}>
        {STATES.map((choice) => (
          <ChoicePill
            key={choice}
            label={choice}
            selected={choice === state}
            onPress={() => setState(choice)}
            testID={`state-${choice}`}
          />
        ))}
        <ChoicePill
          label={isStatic ? 'static ON' : 'static off'}
          selected={isStatic}
          onPress={() => setStatic(!isStatic)}
          testID="toggle-still"
        />
        <ChoicePill
          label={`colour ${colorIndex}`}
          selected={false}
          onPress={() => setColorIndex((colorIndex + 1) % WOBBA_COLORS.length)}
          testID="next-color"
        />
      </View>
      <Text style={styles.info} testID="wobba-mascot-dev-info">
        {`state=${state} static=${isStatic} osReduceMotion=${reduceMotion}`}
      </Text>

      <View style={styles.stages}>
        {STAGES.map(({ name, color }) => (
          <View
            key={name}
            style={[styles.stage, styles.hero, { backgroundColor: color }]}
            testID={`stage-${name}`}
          >
            <View testID={`hero-${name}`}>
              <WobbaMascot {...look} color={WOBBA_COLORS[colorIndex]} size={150} />
            </View>
          </View>
        ))}
      </View>

      {STAGES.map(({ name, color }) => (
        <View key={name} style={[styles.stage, styles.colors, { backgroundColor: color }]}>
          {WOBBA_COLORS.map((mascotColor) => (
            <View key={mascotColor} style={styles.sizes}>
              <WobbaMascot {...look} color={mascotColor} size={48} />
              <WobbaMascot {...look} color={mascotColor} size={TINY} />
            </View>
          ))}
        </View>
      ))}

      <View style={styles.list}>
        {ROWS.map((row, index) => (
          <View key={index} style={[styles.row, { backgroundColor: row.background }]}>
            <WobbaMascot color={row.color} size={40} state={row.state} animate={!isStatic} />
            <WobbaMascot color={row.color} size={TINY} state={row.state} />
            <Text style={styles.rowText}>{`row ${index} · ${row.state}`}</Text>
          </View>
        ))}
      </View>
    </ScreenScroll>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.surface },
  content: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
  },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  info: { ...ui.type.caption, color: theme.colors.textSecondary },
  stages: { flexDirection: 'row', gap: ui.space[3] },
  stage: { borderRadius: ui.radius.card },
  hero: { flex: 1, height: 200, alignItems: 'center', justifyContent: 'center' },
  colors: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3], padding: ui.space[3] },
  sizes: { alignItems: 'center', gap: ui.space[2] },
  list: { borderRadius: ui.radius.card, overflow: 'hidden' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
  },
  // The background is dark in every theme.
  rowText: { ...ui.type.bodySmall, color: '#FFFFFF' },
}));
