/** Finds the commands that the agent of a conversation understands. */
import { createFuzzyIndex } from '@/utils/fuzzySearch';
import { storage } from './store/storage';

export type CommandItem = {
  /** Without the "/". */
  command: string;
  description?: string;
};

/** Whatever an agent reports, these come first. Like all descriptions here, theirs are the agent's and never translated. */
const DEFAULT_COMMANDS: readonly CommandItem[] = [
  { command: 'compact', description: 'Compact the conversation history' },
  { command: 'clear', description: 'Clear the conversation' },
];

/** These commands need the agent's own terminal. */
const IGNORED_COMMANDS = new Set(
  (
    'add-dir agents config statusline bashes settings cost doctor exit help ide init install-github-app mcp memory ' +
    'migrate-installer model pr-comments release-notes resume status bug review security-review terminal-setup ' +
    'upgrade vim permissions hooks export logout login'
  ).split(' '),
);

const DESCRIPTIONS = new Map([
  ['reset', 'Reset the session'],
  ['debug', 'Show debug information'],
  ['stop', 'Stop current operation'],
  ['abort', 'Abort current operation'],
  ['cancel', 'Cancel current operation'],
]);

const DEFAULT_LIMIT = 10;

/** Returns the best matches first. Without a query, returns the first commands. */
export async function searchCommands(
  sessionId: string,
  query: string,
  { limit = DEFAULT_LIMIT, threshold }: { limit?: number; threshold?: number } = {},
): Promise<CommandItem[]> {
  const reported = storage.getState().sessions.get(sessionId)?.metadata?.slashCommands ?? [];
  const commands = sessionCommands(reported);
  if (query.trim() === '') return commands.slice(0, limit);
  const fields = [
    { weight: 0.7, text: ({ command }: CommandItem) => command },
    { weight: 0.3, text: ({ description }: CommandItem) => description },
  ];
  return createFuzzyIndex(commands, fields, { threshold }).search(query, limit);
}

function sessionCommands(reported: readonly string[]): CommandItem[] {
  const commands = new Map(DEFAULT_COMMANDS.map((item) => [item.command, item]));
  for (const command of reported) {
    if (IGNORED_COMMANDS.has(command) || commands.has(command)) continue;
    commands.set(command, { command, description: DESCRIPTIONS.get(command) });
  }
  return [...commands.values()];
}
