/** The buttons that answer a request, the most consequential last, far enough apart for a finger. */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { PressGuard } from '../PressGuard';

type AnswerRowProps = {
  /** What the buttons approve, if it gives rights, money or access and comes by itself. Null once it is answered. */
  unasked?: unknown;
  children: ReactNode;
};

export function AnswerRow({ unasked = null, children }: AnswerRowProps) {
  return (
    <PressGuard request={unasked} style={styles.row}>
      {children}
    </PressGuard>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
  },
});
