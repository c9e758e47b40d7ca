/**
 * How the user's own interface entries lie in the account's key-value store: for each definition a manifest, and a value
 * for each of its pages.
 */
import { z } from 'zod';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { optionalNumber, optionalText } from '@/utils/lenient';

export const UI_SLOT_KV_PREFIX = 'uiplug/v1/';
export const UI_SLOT_SCHEMA_VERSION = 1;

const SLUG = /^[a-z0-9][a-z0-9-]{0,31}$/;
const ID = /^[a-z0-9][a-z0-9_-]{0,47}$/;
const SLOT_NAME = /^[a-z0-9][a-z0-9-]{0,47}$/;

/** What stands in a place of the interface, as a host plugin or the user declares it. */
export const SlotEntrySchema = z.object({
  id: z.string(),
  title: z.string(),
  slot: z.string(),
  order: optionalNumber,
  icon: optionalText,
  target: z.discriminatedUnion('kind', [
    /** A method of the plugin. */
    z.object({ kind: z.literal('rpc'), rpc: z.string() }),
    /** The id of a page of the same plugin or definition. */
    z.object({ kind: z.literal('page'), page: z.string() }),
    z.object({ kind: z.literal('url'), url: z.string() }),
  ]),
});

export type SlotEntry = z.infer<typeof SlotEntrySchema>;

const ORDER_WITHOUT = 100;

/** Entries of the same order stay as they come. */
export function bySlotOrder(one: { entry: SlotEntry }, other: { entry: SlotEntry }): number {
  return (one.entry.order ?? ORDER_WITHOUT) - (other.entry.order ?? ORDER_WITHOUT);
}

/** The manifest as its author wrote it: no field has been checked. */
export type UserSlotManifest = Readonly<Record<string, unknown>>;

export type SlotKey = { slug: string; kind: 'manifest' } | { slug: string; kind: 'page'; pageId: string };

/** Names a definition. */
export function isSlug(slug: unknown): slug is string {
  return typeof slug === 'string' && SLUG.test(slug);
}

/** Whether this can be the id of an entry or a page. */
export function isSlotId(id: unknown): id is string {
  return typeof id === 'string' && ID.test(id);
}

/** Another app may have a slot of that name, even where this one has none. */
export function isWellFormedSlotName(name: unknown): name is string {
  return typeof name === 'string' && SLOT_NAME.test(name);
}

export function manifestKey(slug: string): string {
  return `${UI_SLOT_KV_PREFIX}${slug}/manifest`;
}

export function pageKey(slug: string, pageId: string): string {
  return `${UI_SLOT_KV_PREFIX}${slug}/page/${pageId}`;
}

/** Null for keys that hold something else. */
export function parseKey(key: string): SlotKey | null {
  if (!key.startsWith(UI_SLOT_KV_PREFIX)) return null;
  const [slug = '', kind, pageId, ...rest] = key.slice(UI_SLOT_KV_PREFIX.length).split('/');
  if (!isSlug(slug) || rest.length > 0) return null;
  if (kind === 'manifest' && pageId === undefined) return { slug, kind };
  return kind === 'page' && isSlotId(pageId) ? { slug, kind, pageId } : null;
}

/** Values are JSON in Base64. */
export function encodeKvValue(value: unknown): string {
  return encodeBase64(new TextEncoder().encode(JSON.stringify(value)));
}

/** Undefined when it can't be read. */
export function decodeKvValue(value: unknown): unknown {
  if (typeof value !== 'string') return undefined;
  const packed = value.replace(/\s+/g, '');
  if (packed.length % 4 !== 0) return undefined;
  try {
    return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(decodeBase64(packed)));
  } catch {
    return undefined;
  }
}
