/** Readers of the device's place in the network. Browsers and the desktop host shell have none. */
export type MobileNetModules = {
  /** Resolves to "0.0.0.0" where the address is unknown. */
  readIpAddress?: () => Promise<string>;
  /** Resolves to a code, which is 0 where the generation is unknown. */
  readCellularGeneration?: () => Promise<number>;
};

export async function loadMobileNetModules(): Promise<MobileNetModules> {
  return {};
}
