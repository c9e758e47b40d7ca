/** The one voice call of this app. */

/** STAND-IN: rejects as where calls are switched off, until they are built. */
export async function dialLive(
  _contact: { id: string; name: string },
  _options: { machineId: string; extra?: { wobbaId: string } },
): Promise<void> {
  throw new Error('featureDisabled');
}
