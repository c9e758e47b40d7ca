import { useShallow } from 'zustand/react/shallow';
import { storage } from './storage';
import type { Machine } from './types';

export function useAllMachines(): Machine[] {
  return storage(useShallow((state) => Object.values(state.machines)));
}
