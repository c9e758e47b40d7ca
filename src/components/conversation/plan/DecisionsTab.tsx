import { StyleSheet } from 'react-native-unistyles';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { WobbaRetiredCards } from '@/components/decisions/WobbaRetiredCards';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Surface } from '@/components/ui/Surface';
import { ui } from '@/theme/sizeTokens';

export type DecisionsTabProps = { sessionId: string; machineId: string };

/** The pending cards of a conversation, and the settled ones. */
export function DecisionsTab({ sessionId, machineId }: DecisionsTabProps) {
  const cards = { wobbaId: sessionId, sourceMachineId: machineId || null };
  return (
    <ScreenScroll keyboard contentContainerStyle={styles.page}>
      <Surface tone="grouped" padding={2}>
        <WobbaPendingCards {...cards} />
        <WobbaRetiredCards {...cards} />
      </Surface>
    </ScreenScroll>
  );
}

const styles = StyleSheet.create({ page: { padding: ui.space[4] } });
