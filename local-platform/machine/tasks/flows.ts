/*
 * Stores one flow per agent profile and updates the progress of its nodes. Flows live in the
 * record store, so they outlast the process, and the constructor corrects what was cut off before
 * `get`, `begin` or `change` can be called.
 */
import type { RecordStore } from '../../contract';

export type FlowNode = {
  id: string;
  label: string;
  status: 'pending' | 'running' | 'completed' | 'failed' | 'skipped';
  sessionId?: string;
  iteration?: number;
  maxIterations?: number;
};

export type Flow = {
  title: string;
  nodes: FlowNode[];
  edges: { from: string; to: string; edgeType: string }[];
};

const keyOf = (profileId: string) => `machine/flow/${profileId}`;

/** The flows of agent profiles, with their progress. */
export class Flows {
  constructor(private readonly store: RecordStore) {
    // An empty profile id leaves the bare key prefix, which matches the flows of all profiles.
    for (const [key, flow] of store.entries<Flow>(keyOf(''))) {
      // A running step ended when the machine was closed.
      const nodes = flow.nodes.map((node) =>
        node.status === 'running' ? { ...node, status: 'failed' } : node,
      );
      store.set(key, { ...flow, nodes });
    }
  }

  get(profileId: string): Flow | null {
    return this.store.get<Flow>(keyOf(profileId)) ?? null;
  }

  begin(profileId: string, flow: Flow): void {
    this.store.set(keyOf(profileId), flow);
  }

  change(profileId: string, nodeId: string, change: Partial<FlowNode>): void {
    const flow = this.get(profileId);
    // Progress for a profile without a flow is dropped.
    if (!flow) return;
    const nodes = flow.nodes.map((node) => (node.id === nodeId ? { ...node, ...change } : node));
    this.store.set(keyOf(profileId), { ...flow, nodes });
  }
}
