import type { ReactElement } from 'react';
import { useGrowingCount } from '@/hooks/useGrowingCount';

const ROWS_AT_ONCE = 30;

/** The rows of a section that may have hundreds of them. The first ones render at once, and the others follow. */
export function GrowingRows({ children }: { children: ReactElement[] }) {
  return children.slice(0, useGrowingCount(children.length, ROWS_AT_ONCE));
}
