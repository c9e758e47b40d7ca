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

type RunningCall = { state: 'working' };

/** A task that was given to the selected agent. */
export type AgentCall =
  RunningCall | { state: 'answered'; task: AgentTask } | { state: 'failed'; failure: UiFailure };

type AgentMarketplace = {
  /** Newest first. */
  agents: readonly FoundAgent[];
  selected: string | null;
  /** The task for the selected agent. It stays after the answer, so that it can be sent again. */
  text: string;
  call: AgentCall | null;
  discovering: boolean;
  discoveryFailure: UiFailure | null;
};

export const EMPTY_MARKETPLACE: AgentMarketplace = {
  agents: [],
  selected: null,
  text: '',
  call: null,
  discovering: false,
  discoveryFailure: null,
};

type MarketplaceEvent =
  | { type: 'discover' }
  | { type: 'found'; agent: FoundAgent }
  | { type: 'notFound'; failure: UiFailure }
  | { type: 'select'; address: string }
  | { type: 'write'; text: string }
  | { type: 'call'; call: RunningCall }
  | { type: 'ended'; began: RunningCall; call: AgentCall };

export function nextMarketplace(state: AgentMarketplace, event: MarketplaceEvent): AgentMarketplace {
  switch (event.type) {
    case 'discover':
      return { ...state, discovering: true, discoveryFailure: null };
    case 'notFound':
      return { ...state, discovering: false, discoveryFailure: event.failure };
    case 'found': {
      const { agent } = event;
      const others = state.agents.filter(({ address }) => address !== agent.address);
      const found = { ...state, discovering: false, agents: [agent, ...others] };
      // A task must not go to another agent than the one for which it is being typed, and its answer must arrive.
      const isInUse = state.call ? state.call.state === 'working' : state.text !== '';
      return state.selected !== null && isInUse ? found : select(found, agent.address);
    }
    case 'select':
      return select(state, event.address);
    case 'write':
      return { ...state, text: event.text };
    case 'call':
      return { ...state, call: event.call };
    case 'ended':
      // The user may have turned to another agent.
      return state.call === event.began ? { ...state, call: event.call } : state;
  }
}

function select(state: AgentMarketplace, address: string): AgentMarketplace {
  return { ...state, selected: address, call: null };
}

export function artifactText(artifact: unknown): string {
  const text = isJsonObject(artifact) && artifact.text;
  return typeof text === 'string' ? text : JSON.stringify(artifact);
}
