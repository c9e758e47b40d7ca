/** Lets identical requests that run at the same time share one call and its outcome. */
export class InflightDedupe<Answer> {
  private readonly running = new Map<string, Promise<Answer>>();

  run(key: string, start: () => Promise<Answer>): Promise<Answer> {
    const running = this.running.get(key);
    if (running) return running;
    const started = start();
    this.running.set(key, started);
    // Heard before any caller hears of it, so that one who asks again after a failure gets a new call.
    const forget = () => this.running.delete(key);
    started.then(forget, forget);
    return started;
  }

  size(): number {
    return this.running.size;
  }
}

/** The same for the same parameters, in whatever order they were written. */
export function sessionMessagesRequestKey(
  machineId: string,
  params: Readonly<Record<string, unknown>>,
): string {
  const sorted = Object.entries(params).sort(([a], [b]) => (a < b ? -1 : 1));
  return `${machineId}|${JSON.stringify(sorted)}`;
}
