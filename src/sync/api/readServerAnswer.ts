import { isJsonObject } from '@/utils/json';

/** A refusal that the server explains in JSON, with an error code. */
export class ServerAnswerError extends Error {
  constructor(
    message: string,
    readonly code: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** Returns the JSON of an answer. A refusal without a text of its own gets one from the label and the status. */
export async function readServerAnswer(
  response: Response,
  label: string,
  Failure: typeof ServerAnswerError,
): Promise<unknown> {
  if (response.ok) return response.json();
  const body: unknown = await response.json().catch(() => null);
  const { error, code } = isJsonObject(body) ? body : {};
  throw new Failure(
    typeof error === 'string' && error ? error : `${label}: ${response.status}`,
    typeof code === 'string' && code ? code : 'Unknown',
    response.status,
  );
}
