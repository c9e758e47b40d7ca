/** The buttons that answer a request, the most consequential last, far enough apart for a finger. */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { SeenFirst, type SeenFirstProps } from '../SeenFirst';

export function AnswerRow({
  children,
  ...about
}: Pick<SeenFirstProps, 'of' | 'byPress'> & { children: ReactNode }) {
  return (
    <SeenFirst {...about} style={styles.row}>
      {children}
    </SeenFirst>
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
