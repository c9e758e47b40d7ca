/** Reads the rows in which a machine keeps a transcript: each at most once, each into at most one message. */
import {
  bubbleAttachmentsFromPersisted,
  legacyBubbleAttachmentsFromText,
} from '../../attachments/bubbleAttachments';
import { isUploadPath, parseAttachmentPathPrefix } from '../../attachments/pathLines';
import { type PersistedAttachment, readPersistedAttachments } from '../../attachments/persistedAttachment';
import { splitSkillBlocks, withSkillNames } from '../../submissions/skillBlocks';
import { parseBlocksText } from './blocksText';
import { type BubbleAttachment, type MessageMeta, type ReplyTo, ReplyToSchema } from './messageMeta';
import type { NormalizedMessage, UserBlock } from './normalizedMessage';
import { normalizeRecord } from './normalizeRawMessage';
import { type RawRecord, RawRecordSchema } from './rawRecord';
import { withoutLargePictures } from './withoutLargePictures';

/** One stored message. Only its plain fields are checked when it arrives. */
export type PersistedRow = {
  id: string;
  /** The row's place in the transcript's ledger. */
  seq?: number;
  createdAt: number;
  role: 'user' | 'assistant';
  /** The user's text; from an agent, the JSON of a record, a list of blocks, or plain text. */
  text: string;
  attachments?: PersistedAttachment[];
  replyTo?: ReplyTo;
};

export type ParsedPersistedRow = {
  message: PersistedRow;
  /** Records without a message, such as token counts, matter for their effects. */
  rawRecord: RawRecord | null;
  normalized: NormalizedMessage | null;
};

/** How much work the opening of transcripts has taken, for diagnostics. */
export const openPageParseStats = { parses: 0, projections: 0, reducerInputRows: 0 };

export function parseLocalShellRawRecord(text: string): RawRecord | null {
  const json = withoutLargePictures(text).trim();
  if (!json.startsWith('{')) return null;
  try {
    return RawRecordSchema.safeParse(JSON.parse(json)).data ?? null;
  } catch {
    // Plain text may begin with a brace.
    return null;
  }
}

/** `record` is the row's record where the caller has read it already, or null if the row has none. */
export function normalizeLocalShellMessage(
  row: PersistedRow,
  record: RawRecord | null = row.role === 'assistant' ? parseLocalShellRawRecord(row.text) : null,
): NormalizedMessage | null {
  const { id, createdAt, role } = row;
  if (role === 'assistant' && record) return normalizeRecord(id, createdAt, record);
  const text = withoutLargePictures(row.text);
  const blocks = parseBlocksText(id, text);
  if (blocks.length > 0) return { id, createdAt, role: 'agent', isSidechain: false, content: blocks };
  if (role === 'user') return userMessage(row);
  const item = { type: 'text', text, uuid: `${id}:text`, parentUUID: null } as const;
  return { id, createdAt, role: 'agent', isSidechain: false, content: [item] };
}

function userMessage(row: PersistedRow): NormalizedMessage {
  const words = { type: 'text', text: row.text } as const;
  const images = inlineImages(row);
  const meta = userMeta(row);
  return {
    id: row.id,
    createdAt: row.createdAt,
    role: 'user',
    isSidechain: false,
    content: images.length > 0 ? [...images, words] : words,
    ...(Object.keys(meta).length > 0 && { meta }),
  };
}

function inlineImages({ id, attachments }: PersistedRow): UserBlock[] {
  return readPersistedAttachments(attachments).flatMap(
    ({ kind, object_id, data, mime_type }): UserBlock[] => {
      const media_type = mime_type || 'image/png';
      if (kind !== 'image') return [];
      if (object_id) {
        return [{ type: 'image', source: { type: 'object_ref', object_id, message_id: id, media_type } }];
      }
      return data ? [{ type: 'image', source: { type: 'base64', media_type, data } }] : [];
    },
  );
}

function userMeta({ text, attachments, replyTo }: PersistedRow): MessageMeta {
  const stored = bubbleAttachmentsFromPersisted(attachments);
  const legacy = attachments?.length ? null : legacyBubbleAttachmentsFromText(text);
  const chips = legacy?.attachments ?? stored;
  const withoutPaths = legacy ? legacy.displayText : textWithoutShownPaths(text, stored, attachments);
  const { names, words } = splitSkillBlocks(withoutPaths ?? text);
  const displayText = names.length > 0 ? withSkillNames(names, words) : withoutPaths;
  const answered = replyTo && ReplyToSchema.safeParse(replyTo).data;
  return {
    ...(answered && { replyTo: answered }),
    ...(displayText !== null && { displayText }),
    ...(chips.length > 0 && { attachments: chips }),
  };
}

/** Null for a text that doesn't begin with paths that its chips and pictures show already. */
function textWithoutShownPaths(
  text: string,
  chips: readonly BubbleAttachment[],
  attachments: PersistedRow['attachments'],
): string | null {
  const pictures = readPersistedAttachments(attachments).filter(
    ({ kind, object_id }) => kind === 'image' && object_id,
  );
  const shown = [
    ...chips.flatMap(({ path }) => path || []),
    ...pictures.flatMap(({ source }) => source || []),
  ];
  if (shown.length + pictures.length === 0) return null;
  // A machine may store a picture without the path of the file that went along with it.
  const isShown = (line: string) => shown.includes(line) || isUploadPath(line);
  const { paths, rest } = parseAttachmentPathPrefix(text, isShown);
  return paths.length > 0 ? rest : null;
}

export function parsePersistedRow(row: PersistedRow): ParsedPersistedRow {
  const rawRecord = row.role === 'assistant' ? parseLocalShellRawRecord(row.text) : null;
  const normalized = normalizeLocalShellMessage(row, rawRecord);
  if (normalized && row.seq !== undefined) normalized.seq = row.seq;
  return { message: row, rawRecord, normalized };
}

export type RowOrder = 'oldest-first' | 'newest-first';

export function chronologicalPersistedRows(rows: readonly PersistedRow[], order: RowOrder): PersistedRow[] {
  return order === 'oldest-first' ? [...rows] : [...rows].reverse();
}

const parsedRows = new WeakMap<PersistedRow, ParsedPersistedRow>();

/** Parses each row object only once, however often its page is used. */
export function parsedRow(row: PersistedRow): ParsedPersistedRow {
  let parsed = parsedRows.get(row);
  if (!parsed) {
    openPageParseStats.parses++;
    parsed = parsePersistedRow(row);
    parsedRows.set(row, parsed);
  }
  return parsed;
}

export function parsedChronological(rows: readonly PersistedRow[], order: RowOrder): ParsedPersistedRow[] {
  return chronologicalPersistedRows(rows, order).map(parsedRow);
}

export function normalizedOf(parsed: readonly ParsedPersistedRow[]): NormalizedMessage[] {
  return parsed.flatMap(({ normalized }) => normalized ?? []);
}
