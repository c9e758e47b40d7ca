/** The files that a card asks the user to look at before deciding. */
import { formatAttachmentSize, shownFileName } from '@/sync/attachments/fileNames';
import { isJsonObject } from '@/utils/json';
import type { DecisionCard } from './decisionCard';

export type DecisionAttachment = {
  /** On the machine; no two attachments of a card share it. */
  canonicalPath: string;
  name: string;
  size: number | null;
};

export function decisionAttachmentsFor({ facts }: DecisionCard): DecisionAttachment[] {
  const value = facts.find(({ kind }) => kind === 'confirm' || kind === 'question')?.value;
  const files: unknown[] = isJsonObject(value) && Array.isArray(value.attachments) ? value.attachments : [];
  const attachments = new Map<string, DecisionAttachment>();
  for (const file of files) {
    if (!isJsonObject(file)) continue;
    const canonicalPath = wordsOf(file.canonicalPath) ?? wordsOf(file.path);
    if (!canonicalPath || attachments.has(canonicalPath)) continue;
    const { size } = file;
    attachments.set(canonicalPath, {
      canonicalPath,
      name: wordsOf(file.name) ?? (shownFileName(canonicalPath) || canonicalPath),
      size: typeof size === 'number' && Number.isFinite(size) && size >= 0 ? size : null,
    });
  }
  return [...attachments.values()];
}

/** The conversation on whose machine the files lie. */
export function previewSessionFor({ wobbaId, sessionId }: DecisionCard): string | null {
  return wobbaId ?? sessionId;
}

export function attachmentSizeLabel(size: number | null): string | null {
  return size === null ? null : (formatAttachmentSize(size) ?? `${size}B`);
}

function wordsOf(value: unknown): string | null {
  return typeof value === 'string' && value.trim() ? value : null;
}
