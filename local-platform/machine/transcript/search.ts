import type { SessionBook } from '../sessions';
import { readableText, type TranscriptRow } from './rows';

const HITS_SHOWN = 3;
const SNIPPET_CHARS = 80;
/**
 * The number of rows that a search reads of one conversation, newest first, so that it answers while the user types.
 */
const ROWS_MAX = 5000;

type Hit = {
  messageId: string;
  kind: 'user' | 'agent' | 'external';
  /** The connector through which a message from outside came. */
  source?: string;
  timestamp: number;
  snippet: string;
};

/** A report such as that a thread is done. Clients show it as an event, and not as the user's words. */
const MACHINE_REPORT = /^\[(?:子会话完成|通话记录)\]/;
const OUTSIDE_SOURCE = /<external-source-event source="([^"]*)">/;

/** A block that a client draws as an interface. Its data is no text to a reader. */
const INTERFACE =
  /^```(?:(?:norvo-)?ui|a2ui|application\/a2ui\+json|mcp-ui-resource|html-widget|norvo-submit)\s*$[\s\S]*?(?:^```\s*$|(?![\s\S]))/gm;
const TABLE_RULE = /^[ \t]*\|?(?:[ \t]*:?-+:?[ \t]*\|)+[ \t:-]*$/gm;

/** Removes the marks of bold text, code and tables, which a reader doesn't see and so doesn't search for. */
const asShown = (text: string) =>
  text
    .replace(INTERFACE, '')
    .replace(TABLE_RULE, '')
    .replace(/^[ \t]*\|(.*)\|[ \t]*$/gm, (_row, cells: string) => cells.replace(/\s*\|\s*/g, ' · '))
    .replace(/[*`]+/g, '');

function snippetAround(text: string, at: number, length: number): string {
  const from = Math.max(0, at - SNIPPET_CHARS);
  return text
    .slice(from, at + length + SNIPPET_CHARS)
    .replace(/\s+/g, ' ')
    .trim();
}

function writerOf({ role, text }: TranscriptRow): Pick<Hit, 'kind' | 'source'> {
  if (role !== 'user') return { kind: 'agent' };
  const source = OUTSIDE_SOURCE.exec(text)?.[1];
  return source === undefined ? { kind: 'user' } : { kind: 'external', source };
}

/** The conversations that contain the text, with its newest occurrences. */
export function searchSessions(sessions: SessionBook, query: string, limit: number) {
  const wanted = query.trim().toLowerCase();
  let truncated = false;
  const newestFirst = sessions.records().sort((a, b) => b.view.updatedAt - a.view.updatedAt);
  const found = newestFirst.flatMap(({ view }) => {
    const transcript = sessions.transcript(view.id);
    const hits: Hit[] = [];
    let hitCount = 0;
    const last = Math.max(0, transcript.count - ROWS_MAX);
    truncated ||= last > 0;
    for (let index = transcript.count - 1; index >= last; index -= 1) {
      const row = transcript.at(index);
      const text = row && !MACHINE_REPORT.test(row.text) ? asShown(readableText(row)) : '';
      const at = text.toLowerCase().indexOf(wanted);
      if (!row || at < 0) continue;
      hitCount += 1;
      if (hits.length === HITS_SHOWN) continue;
      hits.push({
        messageId: row.id,
        ...writerOf(row),
        timestamp: row.createdAt,
        snippet: snippetAround(text, at, wanted.length),
      });
    }
    if (hitCount === 0) return [];
    const archived = view.projection.visibility.archived;
    return { sessionId: view.id, title: view.metadata.name, archived, hitCount, hits };
  });
  return {
    results: wanted ? found.slice(0, limit) : [],
    truncated,
    scannedSessions: sessions.records().length,
  };
}
