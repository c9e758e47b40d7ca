import { StyleSheet } from 'react-native-unistyles';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { WobbaRetiredCards } from '@/components/decisions/WobbaRetiredCards';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { ui } from '@/theme/sizeTokens';

export type DecisionsTabProps = { sessionId: string; machineId: string };

/** The cards that wait in a conversation, and those that are settled. */
export function DecisionsTab({ sessionId, machineId }: DecisionsTabProps) {
  const cards = { wobbaId: sessionId, sourceMachineId: machineId || null };
  return (
    <ScreenScroll keyboard contentContainerStyle={styles.page}>
      <WobbaPendingCards {...cards} />
      <WobbaRetiredCards {...cards} />
    </ScreenScroll>
  );
}

const styles = StyleSheet.create({ page: { gap: ui.space[4], padding: ui.space[4] } });
