/** Runs asynchronous tasks one after another, in the order in which they came. */
export class AsyncLock {
  private last: Promise<void> = Promise.resolve();

  /** Settles like the task; a task that fails lets the next one in all the same. */
  inLock<T>(task: () => T | Promise<T>): Promise<T> {
    const result = this.last.then(task);
    const done = () => {};
    this.last = result.then(done, done);
    return result;
  }
}
