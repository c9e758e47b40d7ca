/*
 * Loads the network libraries on the first call and hands out their readers.
 */
import type { MobileNetModules } from './deviceNetwork';

export type { MobileNetModules };

/**
 * Keeps the promise, not its result, so that calls during the loading share it.
 */
let modules: Promise<MobileNetModules> | null = null;

export function loadMobileNetModules(): Promise<MobileNetModules> {
  modules ??= load();
  return modules;
}

async function load(): Promise<MobileNetModules> {
  // An older app binary may lack either native module.
  const [network, cellular] = await Promise.all([
    import('expo-network').catch(() => null),
    import('expo-cellular').catch(() => null),
  ]);
  // A library that failed to load leaves its reader undefined.
  return {
    readIpAddress: network?.getIpAddressAsync,
    readCellularGeneration: cellular?.getCellularGenerationAsync,
  };
}
