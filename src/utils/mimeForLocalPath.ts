/*
 * Finds the media type of a local file from its path alone: `fileExtension` gives the key, and one
 * fixed table gives the type.
 */
import { fileExtension } from './filePreview';

/**
 * The stem that the types of `docx`, `xlsx` and `pptx` share; the older `doc`, `xls` and `ppt`
 * have unrelated types of their own.
 */
const OFFICE = 'application/vnd.openxmlformats-officedocument';

/**
 * Built as a Map because a bare object would also answer for inherited names: a file
 * `a.constructor` must not find a function here. Keys are in lower case and without the dot.
 */
const MIME_TYPES = new Map(
  Object.entries({
    png: 'image/png',
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    gif: 'image/gif',
    webp: 'image/webp',
    bmp: 'image/bmp',
    svg: 'image/svg+xml',
    heic: 'image/heic',
    avif: 'image/avif',
    pdf: 'application/pdf',
    mp4: 'video/mp4',
    mov: 'video/quicktime',
    webm: 'video/webm',
    m4v: 'video/x-m4v',
    mkv: 'video/x-matroska',
    mp3: 'audio/mpeg',
    wav: 'audio/wav',
    m4a: 'audio/mp4',
    aac: 'audio/aac',
    ogg: 'audio/ogg',
    flac: 'audio/flac',
    txt: 'text/plain',
    md: 'text/markdown',
    csv: 'text/csv',
    json: 'application/json',
    html: 'text/html',
    htm: 'text/html',
    xml: 'text/xml',
    zip: 'application/zip',
    docx: `${OFFICE}.wordprocessingml.document`,
    xlsx: `${OFFICE}.spreadsheetml.sheet`,
    pptx: `${OFFICE}.presentationml.presentation`,
    doc: 'application/msword',
    xls: 'application/vnd.ms-excel',
    ppt: 'application/vnd.ms-powerpoint',
  }),
);

/** The media type under which the system opens or shares a file; empty for an unknown kind. */
export function mimeForLocalPath(path: string): string {
  return MIME_TYPES.get(fileExtension(path)) ?? '';
}
