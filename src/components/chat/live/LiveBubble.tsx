import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { WobbaAgentBubble } from '@/components/ui/bubble/WobbaBubble';
import { ui } from '@/theme/sizeTokens';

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
