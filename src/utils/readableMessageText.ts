import { asJsonObject, parseJson } from './json';

/** What a stored message says: that of an agent may still be the JSON of its record. */
export function readableMessageText(role: string, text: string): string {
  if (role === 'user') return text;
  const { data } = asJsonObject(asJsonObject(parseJson(text)).content);
  const { message } = asJsonObject(data);
  return typeof message === 'string' ? message : text;
}
