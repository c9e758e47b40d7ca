/** The avatars of personas while they work, while cards wait for the user, and when idle. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useWobbaAvatarState } from '@/components/wobba/useWobbaAvatarState';
import { WobbaAvatar, WobbaBadgePill } from '@/components/wobba/WobbaAvatar';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { ui } from '@/theme/sizeTokens';
import { seedPersonaWork, type WorkPhase } from './fixtures/personaSeeds';

const COLUMN_MAX_WIDTH = 320;

const PERSONAS: readonly { persona: WobbaRecord; pending: Readonly<Record<WorkPhase, number>> }[] = [
  { persona: persona('a', 'A · 线程运行中', 0), pending: { working: 0, done: 1 } },
  { persona: persona('b', 'B · 子会话思考中', 3), pending: { working: 0, done: 1 } },
  { persona: persona('c', 'C · 已完成（2 条待看）', 6), pending: { working: 2, done: 2 } },
  { persona: persona('d', 'D · 空闲', 9), pending: { working: 0, done: 0 } },
];

export function WobbaListWorkingDev() {
  const phase = useLocalSearchParams<{ phase?: string }>().phase === 'done' ? 'done' : 'working';
  const reduceMotion = useReduceMotion();
  const machineId = useWobbaMachineId();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of machine clears the persona store
  useEffect(() => seedPersonaWork(phase), [phase, machineId]);
  return (
    <ScreenScroll style={styles.page} contentContainerStyle={styles.column}>
      <Text style={styles.info} testID="wobba-list-working-info">
        {`phase=${phase} reduceMotion=${reduceMotion}`}
      </Text>
      {PERSONAS.map(({ persona, pending }) => (
        <PersonaRow key={persona.id} persona={persona} pending={pending[phase]} />
      ))}
      <View style={styles.dots} testID="dev-status-dots">
        <StatusDot color="#34c759" size={8} isPulsing />
        <Text style={styles.info}>pulsing</Text>
        <StatusDot color="#8e8e93" size={8} />
        <Text style={styles.info}>static</Text>
      </View>
    </ScreenScroll>
  );
}

function PersonaRow({ persona, pending }: { persona: WobbaRecord; pending: number }) {
  const { id, name, color } = persona;
  const state = useWobbaAvatarState(persona, pending);
  const badge = { count: pending, tone: 'active', ring: false } as const;
  return (
    <View style={styles.row} testID={`dev-row-${id}`} {...{ dataSet: { state } }}>
      <View testID={`dev-avatar-${id}`}>
        <WobbaAvatar color={color} badge={badge} badgePlacement="none" state={state} />
      </View>
      <Text style={styles.name}>{`${name} — ${state}`}</Text>
      <View testID={`dev-badge-${id}`}>
        <WobbaBadgePill badge={badge} />
      </View>
    </View>
  );
}

function persona(letter: string, name: string, color: number): WobbaRecord {
  const mainThreadId = `dev-main-${letter}`;
  return {
    id: `dev-${letter}`,
    name,
    mainThreadId,
    color: WOBBA_COLORS[color],
    isDefault: false,
    continuationChain: [mainThreadId],
  };
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.surface },
  column: { width: '100%', maxWidth: COLUMN_MAX_WIDTH, gap: ui.space[2], padding: ui.space[4] },
  info: { ...ui.type.caption, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], minHeight: ui.control.default },
  name: { ...ui.type.bodySmall, flex: 1, minWidth: 0, color: theme.colors.text },
  dots: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], marginTop: ui.space[2] },
}));
