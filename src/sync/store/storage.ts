/** The app-wide store of the user's machines and the state of the connection. */
import { create } from 'zustand';
import type { StorageActions, StorageState } from './types';

export const storage = create<StorageState & StorageActions>()((set) => ({
  machines: {},
  socketStatus: 'disconnected',
  isDataReady: false,

  applyMachines: (machines, replace = false) => {
    const given = Object.fromEntries(machines.map((machine) => [machine.id, machine]));
    set((state) => ({ machines: replace ? given : { ...state.machines, ...given } }));
  },
  setSocketStatus: (socketStatus) => set({ socketStatus }),
  applyReady: () => set({ isDataReady: true }),
}));
