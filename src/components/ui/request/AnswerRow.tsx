/** The buttons that answer a request, the most consequential last, far enough apart for a finger. */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { PressGuard, type PressGuardProps } from '../PressGuard';

export function AnswerRow(props: Pick<PressGuardProps, 'of'> & { children: ReactNode }) {
  return <PressGuard {...props} style={styles.row} />;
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
