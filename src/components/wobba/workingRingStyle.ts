import type { ReactNode } from 'react';
import { WORKING_RING_WIDTH, type WobbaListIndicator } from '@/sync/personas/avatarState';

export type WobbaWorkingRingProps = { box: number; color: string; indicator: WobbaListIndicator };
export type WobbaWorkingBobProps = { active: boolean; children: ReactNode };

export function workingRingStyle(box: number, color: string, indicator: WobbaListIndicator) {
  return {
    position: 'absolute',
    width: box,
    height: box,
    borderRadius: box / 2,
    borderWidth: WORKING_RING_WIDTH,
    borderColor: color,
    pointerEvents: 'none',
    ...(indicator === 'spinning' ? { borderBottomColor: 'transparent' } : { opacity: 0.85 }),
  } as const;
}
