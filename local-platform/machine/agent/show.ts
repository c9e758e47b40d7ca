import type { UserMessage } from '../messages';
import type { AgentSteps } from './steps';

/** One thing the agent can show, as a small script over its steps. */
export type Show = {
  /** The plain words that call it. */
  words: string[];
  /** A message in which this is found calls the show, whatever other words it has. */
  sign?: RegExp;
  /** Whether the message must begin with the word, since the rest is taken as it stands. */
  opensMessage?: boolean;
  /** What it shows, for the list. */
  about: string;
  /** A message that calls it. */
  example: string;
  run(steps: AgentSteps, message: UserMessage): Promise<void>;
};
