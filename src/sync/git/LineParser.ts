/** Reads the lines of a command's output that match a pattern, and ignores all others. */
export class LineParser<Result> {
  constructor(
    private readonly pattern: RegExp,
    /** Gets the whole match first, then its groups. */
    private readonly apply: (result: Result, match: readonly string[]) => void,
  ) {}

  parse(result: Result, lines: readonly string[]): Result {
    for (const line of lines) {
      const match = this.pattern.exec(line);
      if (match) this.apply(result, match);
    }
    return result;
  }
}
