import { storage } from './storage';
import type { SocketStatus } from './types';

export function useSocketStatus(): SocketStatus {
  return storage((state) => state.socketStatus);
}

export function useIsDataReady(): boolean {
  return storage((state) => state.isDataReady);
}
