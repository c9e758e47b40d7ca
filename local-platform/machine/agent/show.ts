import type { UserMessage } from '../messages';
import type { AgentSteps } from './steps';

/** One thing the agent can show, as a small script over its steps. */
export type Show = {
  /** The words in a message that call the show. */
  words: string[];
  /** A message that matches this calls the show, whatever other words it has. */
  sign?: RegExp;
  /** Whether the message must begin with the word, because the show uses the rest of the message as it is. */
  opensMessage?: boolean;
  /** What the show does, for the list of all shows. */
  about: string;
  /** An example of a message that calls the show. */
  example: string;
  run(steps: AgentSteps, message: UserMessage): Promise<void>;
};
