import { z } from 'zod';
import { OperationError, UNKNOWN_OPERATION } from '../../contract';
import { type Commands, command, type HostParts } from '../command';
import type { HostEvent } from '../windows';

/** The daemon starts and ends with the platform. */
const BOOT_STATUS = { phase: 'ready', mode: 'spawned', pid: process.pid };

/** What a window hears when it connects. One that comes back has missed events, and looks at everything again. */
export const DAEMON_READY: HostEvent[] = [
  { event: 'local-daemon:boot-status', payload: BOOT_STATUS },
  { event: 'local-daemon:subscriber-ready', payload: null },
];

const CallSchema = z.object({
  method: z.string(),
  /** The machine or the session; without one the method carries it in front, or is meant for the daemon itself. */
  scopeId: z.string().nullish(),
  params: z.record(z.string(), z.unknown()).nullish(),
});

export const daemonCommands = ({ machines: { machine }, faults, windows, log }: HostParts): Commands => {
  const call = command(CallSchema, async ({ method: name, scopeId, params }) => {
    const [, scopeInName, bareName] = (!scopeId && /^(.+?):(.+)$/s.exec(name)) || [];
    const scope = scopeId ?? scopeInName ?? machine.id;
    const method = bareName ?? name;

    const planned = await faults.takeAnswer(method);
    if (planned?.error !== undefined) throw new OperationError(planned.error);
    if (planned?.body !== undefined) return planned.body;
    try {
      return await machine.call({ scope, method, params: params ?? {} });
    } catch (error) {
      if (error instanceof OperationError && error.message === UNKNOWN_OPERATION) {
        log(`The machine does not know the operation ${method}`);
      }
      throw error;
    }
  });
  const info = () => machine.call({ scope: machine.id, method: 'get-local-host-info', params: {} });

  return {
    norvo_host_ipc: call,
    norvo_host_ipc_info: info,
    /** As older hosts call the two. */
    local_rpc: call,
    get_local_host_info: info,

    norvo_local_daemon_connected: () => true,
    get_daemon_boot_status: () => BOOT_STATUS,
    retry_local_daemon() {
      for (const { event, payload } of DAEMON_READY) windows.tell(event, payload);
      return BOOT_STATUS;
    },
    /** No other program's daemon can have taken its place. */
    norvo_foreign_daemon: () => null,
  };
};
