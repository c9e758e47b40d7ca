/** Lets identical requests that run at the same time share one call and its outcome. */
export class InflightDedupe<Answer> {
  private readonly running = new Map<string, Promise<Answer>>();

  run(key: string, start: () => Promise<Answer>): Promise<Answer> {
    const running = this.running.get(key);
    if (running) return running;
    const started = start();
    this.running.set(key, started);
    // This runs before any caller's callback, so a caller that asks again after a failure gets a new call.
    const forget = () => {
      if (this.running.get(key) === started) this.running.delete(key);
    };
    started.then(forget, forget);
    return started;
  }

  /** Starts a call although one may be running, which then goes on for those who wait for it. New callers join this one. */
  runAnew(key: string, start: () => Promise<Answer>): Promise<Answer> {
    this.running.delete(key);
    return this.run(key, start);
  }

  has(key: string): boolean {
    return this.running.has(key);
  }

  size(): number {
    return this.running.size;
  }

  /** Running calls still answer those who wait for them, but nobody new joins them. */
  clear(): void {
    this.running.clear();
  }
}
