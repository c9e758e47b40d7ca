/** An error whose message is written for the user. */
export class PelluError extends Error {
  override name = 'RetryableError';

  constructor(
    message: string,
    readonly canTryAgain: boolean,
  ) {
    super(message);
  }
}
