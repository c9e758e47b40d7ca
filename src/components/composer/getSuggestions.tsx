/** What a conversation suggests for the word that is being written: its agent's commands, and the files it works on. */
import { CommandSuggestion, FileMentionSuggestion } from '@/components/AgentInputSuggestionView';
import { searchCommands } from '@/sync/suggestionCommands';
import { searchFiles } from '@/sync/suggestionFile';
import { log } from '@/utils/debugLog';
import { errorText } from '@/utils/errorText';
import { getActiveWordQuery } from './activeWord';
import type { Suggestion } from './suggestionList';

const MAX_SUGGESTIONS = 5;

export async function getSuggestions(
  sessionId: string,
  activeWord: string | undefined,
): Promise<Suggestion[]> {
  const query = getActiveWordQuery(activeWord);
  try {
    switch (activeWord?.charAt(0)) {
      case '/':
        return await commandSuggestions(sessionId, query);
      case '@':
        return await fileSuggestions(sessionId, query);
      default:
        return [];
    }
  } catch (error) {
    // Writing goes on without them.
    log.log(`No suggestions: ${errorText(error)}`);
    return [];
  }
}

async function commandSuggestions(sessionId: string, query: string): Promise<Suggestion[]> {
  const commands = await searchCommands(sessionId, query, { limit: MAX_SUGGESTIONS });
  return commands.map((item) => ({
    key: `cmd-${item.command}`,
    text: `/${item.command}`,
    component: () => <CommandSuggestion {...item} />,
  }));
}

async function fileSuggestions(sessionId: string, query: string): Promise<Suggestion[]> {
  const files = await searchFiles(sessionId, query, { limit: MAX_SUGGESTIONS });
  return files.map(({ fullPath, ...item }) => ({
    key: `file-${fullPath}`,
    text: `@${fullPath}`,
    component: () => <FileMentionSuggestion {...item} />,
  }));
}
