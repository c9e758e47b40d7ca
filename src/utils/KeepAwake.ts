import { activateKeepAwakeTag, deactivateKeepAwakeTag } from '@/platform/keepAwake';

/**
 * Keeps the device awake during one task. A failure doesn't stop the task, which may also end before the device has
 * answered.
 */
export class KeepAwake {
  private activation: Promise<boolean> | null = null;
  private isReleased = false;

  constructor(
    private readonly tag: string,
    private readonly onFailure: (step: 'activate' | 'release', error: unknown) => void = () => {},
  ) {}

  async acquire(): Promise<void> {
    if (this.isReleased) return;
    this.activation ??= activateKeepAwakeTag(this.tag).then(
      () => true,
      (error) => {
        this.onFailure('activate', error);
        return false;
      },
    );
    await this.activation;
  }

  /** Waits for the device's answer, since a release before that would have no effect. */
  async release(): Promise<void> {
    if (this.isReleased) return;
    this.isReleased = true;
    if (!(await this.activation)) return;
    await deactivateKeepAwakeTag(this.tag).catch((error) => this.onFailure('release', error));
  }
}
