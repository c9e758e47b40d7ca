/** The state of the agents tab: the agents that were found by their address, and what the selected one answered. */
import { z } from 'zod';
import type { UiFailure } from '@/text/presentationFailure';
import { isJsonObject } from '@/utils/json';
import { listOf, optionalText } from '@/utils/lenient';

/** How an agent presents itself. */
export const AgentCardSchema = z.object({
  name: z.string().catch(''),
  description: z.string().catch(''),
  version: optionalText,
  skills: listOf(z.unknown()),
  /** The URL at which the agent takes calls. */
  url: optionalText,
});

export const AgentTaskSchema = z.object({
  status: z.string().catch(''),
  artifacts: listOf(z.unknown()),
});

type AgentCard = z.infer<typeof AgentCardSchema>;
export type AgentTask = z.infer<typeof AgentTaskSchema>;

/** An agent is identified by the address that the user typed. */
export type FoundAgent = { address: string; card: AgentCard };

export type AgentMarketplace = {
  /** Newest first. */
  agents: readonly FoundAgent[];
  selected: string | null;
  discovering: boolean;
  discoveryFailure: UiFailure | null;
  /** The agent that was last given a task and has yet to answer. */
  called: string | null;
  task: AgentTask | null;
  callFailure: UiFailure | null;
};

export const EMPTY_MARKETPLACE: AgentMarketplace = {
  agents: [],
  selected: null,
  discovering: false,
  discoveryFailure: null,
  called: null,
  task: null,
  callFailure: null,
};

export type MarketplaceEvent =
  | { type: 'discover' }
  | { type: 'found'; agent: FoundAgent }
  | { type: 'notFound'; failure: UiFailure }
  | { type: 'select'; address: string }
  | { type: 'call'; address: string }
  | { type: 'answer'; address: string; task: AgentTask }
  | { type: 'callFailed'; address: string; failure: UiFailure };

export function nextMarketplace(state: AgentMarketplace, event: MarketplaceEvent): AgentMarketplace {
  switch (event.type) {
    case 'discover':
      return { ...state, discovering: true, discoveryFailure: null };
    case 'notFound':
      return { ...state, discovering: false, discoveryFailure: event.failure };
    case 'found': {
      const { agent } = event;
      const others = state.agents.filter(({ address }) => address !== agent.address);
      return select({ ...state, discovering: false, agents: [agent, ...others] }, agent.address);
    }
    case 'select':
      return select(state, event.address);
    case 'call':
      return { ...state, called: event.address, task: null, callFailure: null };
    case 'answer':
      return settle(state, event.address, { task: event.task });
    case 'callFailed':
      return settle(state, event.address, { callFailure: event.failure });
  }
}

function select(state: AgentMarketplace, address: string): AgentMarketplace {
  return { ...state, selected: address, task: null, callFailure: null };
}

/** The user may have turned to another agent, under whose name the answer must not appear. */
function settle(
  state: AgentMarketplace,
  address: string,
  outcome: Partial<Pick<AgentMarketplace, 'task' | 'callFailure'>>,
): AgentMarketplace {
  const called = state.called === address ? null : state.called;
  return state.selected === address ? { ...state, called, ...outcome } : { ...state, called };
}

export function artifactText(artifact: unknown): string {
  const text = isJsonObject(artifact) && artifact.text;
  return typeof text === 'string' ? text : JSON.stringify(artifact);
}
