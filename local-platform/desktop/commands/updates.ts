import { setTimeout as pause } from 'node:timers/promises';
import { OperationError } from '../../contract';
import type { Commands, HostParts } from '../command';

const NO_UPDATE = { version: null, notes: null, installBlocked: null, lastApplyFailure: null };

/** A download lasts long enough to be watched. */
const DOWNLOAD_STEP = { percent: 10, ms: 80 };

/** The host's update of itself. An update exists only while a fault offers one, and nothing is really downloaded. */
export const updateCommands = ({ faults, windows }: HostParts): Commands => {
  const restart = () => windows.emit('desktop-host:restart', null);
  return {
    velopack_check() {
      const update = faults.standing.desktop.update ?? NO_UPDATE;
      return { available: update.version !== null, ...update };
    },

    async velopack_download() {
      if (!faults.standing.desktop.update?.version) throw new OperationError('No update is on offer');
      for (let percent = DOWNLOAD_STEP.percent; percent <= 100; percent += DOWNLOAD_STEP.percent) {
        await pause(DOWNLOAD_STEP.ms);
        windows.emit('velopack://download-progress', percent);
      }
    },

    async velopack_apply_and_restart() {
      await faults.cause({ desktop: { update: null } });
      restart();
    },

    restart_app: restart,
  };
};
