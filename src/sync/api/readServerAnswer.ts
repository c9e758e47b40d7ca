import { isJsonObject } from '@/utils/json';

/** A refusal that says in JSON what is wrong, and its code. */
export class ServerAnswerError extends Error {
  constructor(
    message: string,
    readonly code: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** The JSON of an answer. A refusal without words of its own is named by the label and its status. */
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
