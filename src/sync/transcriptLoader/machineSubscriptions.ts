/** Sends each machine the list of its watched sessions, unless it is the one that it accepted last. */
import { ValueSync } from '../engine/invalidateSync';

export class MachineSubscriptions {
  private accepted = new Map<string, readonly string[]>();
  /**
   * One call at a time for each machine: an older list that was delayed and arrived after a newer one would end the
   * updates of a session on screen.
   */
  private readonly calls = new Map<string, ValueSync<readonly string[]>>();

  constructor(
    private readonly send: (machineId: string, sessionIds: readonly string[]) => Promise<unknown>,
  ) {}

  /** `watched` are the watched sessions by machine. A machine that has none any more is sent an empty list. */
  update(watched: ReadonlyMap<string, readonly string[]>): void {
    for (const machineId of new Set([...watched.keys(), ...this.calls.keys()])) {
      const call = this.calls.get(machineId) ?? this.openCall(machineId);
      call.setValue(watched.get(machineId) ?? []);
    }
  }

  /** Called when the machines may have lost what they accepted. Without ids, also what they are accepting right now. */
  forget(machineIds?: Iterable<string>): void {
    if (machineIds) for (const machineId of machineIds) this.accepted.delete(machineId);
    else this.accepted = new Map();
  }

  private openCall(machineId: string): ValueSync<readonly string[]> {
    const call = new ValueSync<readonly string[]>(async (sessionIds) => {
      const { accepted } = this;
      if (hasSameMembers(accepted.get(machineId) ?? [], sessionIds)) return;
      await this.send(machineId, sessionIds);
      accepted.set(machineId, sessionIds);
    });
    this.calls.set(machineId, call);
    return call;
  }
}

function hasSameMembers(one: readonly string[], other: readonly string[]): boolean {
  return one.length === other.length && one.every((id) => other.includes(id));
}
