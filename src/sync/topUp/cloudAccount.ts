/** The account's page on the official cloud. It takes payments, where the platform's store sells no credit. */
import { hostedConsoleLinkAllowed } from '@/config/storefrontPolicy';
import { watchAppState, watchWindowFocus } from '@/platform/appState';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { balanceNews } from '../account/balanceNews';
import { refreshMachineSnapshot } from '../engine/machineSnapshot';
import { getLocalMachineIdSync } from '../localMachineId';
import { getHostedConsoleUrl } from '../server/serverConfig';
import { isOfficialHostedCloud } from '../server/serverRegion';

/** A payment takes a while, with a look at the app now and then. */
const PAYMENT_TAKES_MS = 30 * 60_000;

let stopWatching = () => {};

export function hasCloudAccountPage(): boolean {
  return isOfficialHostedCloud() && hostedConsoleLinkAllowed();
}

/** When the user comes back from it, the balance is read again wherever it shows. */
export async function openCloudAccountPage(): Promise<void> {
  stopWatching();
  const stops = [
    watchWindowFocus(readBalanceAgain),
    watchAppState((active) => {
      if (active) readBalanceAgain();
    }),
  ];
  const timer = setTimeout(() => stopWatching(), PAYMENT_TAKES_MS);
  stopWatching = () => {
    clearTimeout(timer);
    for (const stop of stops.splice(0)) stop();
  };
  await openExternalUrl(getHostedConsoleUrl());
}

function readBalanceAgain(): void {
  balanceNews.emit();
  // The machine beside the app remembers the balance too, and what it says counts first.
  const machineId = getLocalMachineIdSync();
  if (machineId) refreshMachineSnapshot(machineId).catch(() => {});
}
