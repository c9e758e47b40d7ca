/** The URLs of previews. */

export function sessionFileHref(sessionId: string, encodedPath: string, group?: string): string {
  // `encodedPath` goes in as it is, so callers must have passed it through `encodePathParam`.
  return `/session/${sessionId}/file?path=${encodedPath}${group ? `&group=${encodeURIComponent(group)}` : ''}`;
}

export function attachmentFileHref(attachment: {
  name: string;
  fileId?: string;
  sourceKey?: string;
  group?: string;
}): string {
  const { name, fileId, sourceKey, group } = attachment;
  const parameters = Object.entries({ name, fileId, sourceKey, group });
  // Absent and empty values are left out, so the query never contains the word `undefined` for a
  // missing field.
  return `/file-preview?${parameters.flatMap(([key, value]) => (value ? `${key}=${encodeURIComponent(value)}` : [])).join('&')}`;
}
