import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { chatColumn } from '../chatColumn';
import { WobbaAgentBubble } from '../compact/WobbaBubble';

/** An agent's bubble for content that is not a message yet, at the place where the message will appear. */
export function LiveBubble({ fill, children }: { fill?: boolean; children: ReactNode }) {
  return (
    <View style={styles.row}>
      <WobbaAgentBubble fill={fill}>{children}</WobbaAgentBubble>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { ...chatColumn, paddingHorizontal: ui.space[4], marginBottom: ui.space[8] },
});
