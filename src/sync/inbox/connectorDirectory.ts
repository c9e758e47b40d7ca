/**
 * A directory of public MCP servers, so that the hub can offer what nobody has installed yet. It comes with the app;
 * `scripts/importConnectors.mts` writes it.
 */
import { z } from 'zod';
import { getCurrentLanguage } from '@/text';
import { listOf, optionalText } from '@/utils/lenient';
import type { ConnectorEntriesInput } from './connectorEntries';

const text = z.string().catch('');
const flag = z.boolean().catch(false);

const EntrySchema = z.object({
  /** The prefix of its list, a colon, and the name that the server is expected to have on a machine. */
  id: z.string(),
  name: z.string(),
  description: text,
  category: text,
  /** The list that it came from, and the place there. */
  source: text,
  sourceRef: text,
  homepage: text,
  transport: z.string().catch('unknown'),
  /** The address of a server that somebody runs for everyone. */
  remoteUrl: z.string().nullable().catch(null),
  iconUrl: text,
  secrets: listOf(z.object({ env: optionalText, name: text })),
  /** The vendor of the service has published it. */
  official: flag,
  /** Somebody has tried it from end to end. */
  verified: flag,
  /** The description in the list's own words. */
  sourceDescription: text,
});

const SourceSchema = z.object({
  name: z.string(),
  /** The SPDX id of the license. */
  license: text,
  licenseFile: text,
  url: text,
  /** The state of the list that was imported. */
  commit: text,
});

const DirectorySchema = z.object({ sources: listOf(SourceSchema), entries: listOf(EntrySchema) });

export type ConnectorDirectoryEntry = z.infer<typeof EntrySchema>;
export type ConnectorDirectorySource = z.infer<typeof SourceSchema>;
export type ConnectorDirectory = z.infer<typeof DirectorySchema>;

const LIST_PREFIX = /^(?:docker|china):/;

let loading: Promise<ConnectorDirectory> | null = null;

/** The directory is loaded once in a run; a failure is kept, too. */
export function loadConnectorDirectory(): Promise<ConnectorDirectory> {
  loading ??= import('@/assets/connectorDirectory.json').then((document) =>
    DirectorySchema.parse(document.default),
  );
  return loading;
}

export function directoryInputs({ entries }: ConnectorDirectory): ConnectorEntriesInput['directory'] {
  return entries.map((entry) => {
    const { id, name, category, iconUrl, verified } = entry;
    return { id, name, description: shownDescription(entry), category, iconUrl, verified };
  });
}

/** For a server that has no Chinese description. It says no more than the row does anyway. */
export function fillerDescription(category: string, name: string): string {
  return `${category}连接器，让 Wobba 调用「${name}」`;
}

function isFiller(description: string): boolean {
  return description.includes('连接器，让 Wobba 调用「');
}

function shownDescription({ description, sourceDescription }: ConnectorDirectoryEntry): string {
  if (getCurrentLanguage().startsWith('zh')) {
    return (isFiller(description) && sourceDescription) || description;
  }
  return sourceDescription || (isFiller(description) ? '' : description);
}

/** The name that the server is expected to have on a machine. */
export function directoryServerName({ id }: Pick<ConnectorDirectoryEntry, 'id'>): string {
  return id.replace(LIST_PREFIX, '');
}

/**
 * Asks the agent to connect the server with its MCP skill and then to try it. Agents get it in Chinese, whatever the
 * language of the interface.
 */
export function directoryConnectPrompt(entry: ConnectorDirectoryEntry): string {
  const { name, remoteUrl, homepage, secrets } = entry;
  const secretNames = secrets.map((secret) => secret.env || secret.name).join('、');
  return [
    `请用 mcp skill 帮我连接「${name}」这个 MCP 服务。`,
    remoteUrl ? `远程地址：${remoteUrl}。` : homepage && `项目主页：${homepage}。`,
    secretNames && `需要的密钥（用 request_secret 向我索取，不要让我在对话里输入）：${secretNames}。`,
    '运行方式用 npx / uvx / 远程 URL，不要用 Docker。这个条目来自公开目录、尚未经过验证，装好后先做一次只读的试调用告诉我结果。',
    // The hub recognises the server by this name.
    `服务器名称请用「${directoryServerName(entry)}」。`,
  ].join('');
}
