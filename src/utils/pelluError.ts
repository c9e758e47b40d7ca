/** A failure whose words are meant for the user. */
export class PelluError extends Error {
  override name = 'RetryableError';

  constructor(
    message: string,
    readonly canTryAgain: boolean,
  ) {
    super(message);
  }
}
