import { z } from 'zod';
import { OperationError, UNKNOWN_OPERATION } from '../../contract';
import type { DesktopFaults } from '../../server/desktopFaults';
import { type Commands, command, type HostParts } from '../command';
import type { HostEvent } from '../windows';

/** The daemon starts and ends with the platform, unless a fault says otherwise. */
const bootStatus = ({ daemon }: DesktopFaults) =>
  daemon ?? { phase: 'ready', mode: 'spawned', pid: process.pid };

/**
 * The events that a window receives when it connects. They make one that comes back load everything again, since it has
 * missed events.
 */
export function daemonNews(faults: DesktopFaults, paneSource: string): HostEvent[] {
  const status = { event: 'local-daemon:boot-status', payload: bootStatus(faults) };
  return faults.daemon
    ? [status]
    : [status, { event: 'local-daemon:subscriber-ready', payload: { paneSource } }];
}

const CallSchema = z.object({
  method: z.string(),
  /** The id of the machine or session. Without it, the method begins with the id, or is meant for the daemon itself. */
  scopeId: z.string().nullish(),
  params: z.record(z.string(), z.unknown()).nullish(),
});

export const daemonCommands = ({ machines: { machine }, faults, windows, log }: HostParts): Commands => {
  const call = command(CallSchema, async ({ method: name, scopeId, params }) => {
    const [, scopeInName, bareName] = (!scopeId && /^(.+?):(.+)$/s.exec(name)) || [];
    const scope = scopeId ?? scopeInName ?? machine.id;
    const method = bareName ?? name;

    const run = async () => {
      try {
        return await machine.call({ scope, method, params: params ?? {}, isOwner: true });
      } catch (error) {
        if (error instanceof OperationError && error.message === UNKNOWN_OPERATION) {
          log(`The machine does not know the operation ${method}`);
        }
        throw error;
      }
    };
    return faults.answer(method, run, ({ error, body }) => {
      if (error !== undefined) throw new OperationError(error);
      return body;
    });
  });
  const info = () => machine.call({ scope: machine.id, method: 'get-local-host-info', params: {} });

  return {
    norvo_host_ipc: call,
    norvo_host_ipc_info: info,
    /** The name that older hosts use for both commands. */
    local_rpc: call,
    get_local_host_info: info,

    norvo_local_daemon_connected: () => faults.standing.desktop.daemon === null,
    get_daemon_boot_status: () => bootStatus(faults.standing.desktop),
    async retry_local_daemon() {
      if (faults.standing.desktop.daemon) await faults.cause({ desktop: { daemon: null } });
      else
        for (const { event, payload } of daemonNews(faults.standing.desktop, machine.browser.source))
          windows.emit(event, payload);
      return bootStatus(faults.standing.desktop);
    },

    norvo_foreign_daemon: () => faults.standing.desktop.foreignDaemon,
    norvo_restart_foreign_daemon: () => faults.cause({ desktop: { foreignDaemon: null } }),
  };
};
