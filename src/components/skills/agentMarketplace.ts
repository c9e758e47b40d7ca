/** The state of the agents tab: the agents that were found by their address, and the selected one. */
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
  /** Counts how often an agent was selected, also the same one again. */
  selection: number;
  discovering: boolean;
  discoveryFailure: UiFailure | null;
};

export const EMPTY_MARKETPLACE: AgentMarketplace = {
  agents: [],
  selected: null,
  selection: 0,
  discovering: false,
  discoveryFailure: null,
};

export type MarketplaceEvent =
  | { type: 'discover' }
  /** `isBusy`: the user has turned to the selected agent since the search began. */
  | { type: 'found'; agent: FoundAgent; isBusy: boolean }
  | { type: 'notFound'; failure: UiFailure }
  | { type: 'select'; address: string };

export function nextMarketplace(state: AgentMarketplace, event: MarketplaceEvent): AgentMarketplace {
  switch (event.type) {
    case 'discover':
      return { ...state, discovering: true, discoveryFailure: null };
    case 'notFound':
      return { ...state, discovering: false, discoveryFailure: event.failure };
    case 'found': {
      const { agent, isBusy } = event;
      const others = state.agents.filter(({ address }) => address !== agent.address);
      const found = { ...state, discovering: false, agents: [agent, ...others] };
      return isBusy && state.selected !== null ? found : select(found, agent.address);
    }
    case 'select':
      return select(state, event.address);
  }
}

function select(state: AgentMarketplace, address: string): AgentMarketplace {
  return { ...state, selected: address, selection: state.selection + 1 };
}

export function artifactText(artifact: unknown): string {
  const text = isJsonObject(artifact) && artifact.text;
  return typeof text === 'string' ? text : JSON.stringify(artifact);
}
