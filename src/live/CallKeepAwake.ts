/** Keeps the device awake during one call, also when the call ends before the device has answered. */
import { activateKeepAwakeTag, deactivateKeepAwakeTag } from '@/platform/keepAwake';

let made = 0;

export class CallKeepAwake {
  private readonly tag = `norvo-live-call-${++made}`;
  private activation: Promise<void> | null = null;
  private isReleased = false;

  /** A device that can't be kept awake can still make the call. */
  async acquire(): Promise<void> {
    if (this.isReleased) return;
    this.activation ??= activateKeepAwakeTag(this.tag).catch(() => {});
    await this.activation;
  }

  async release(): Promise<void> {
    if (this.isReleased) return;
    this.isReleased = true;
    if (!this.activation) return;
    await this.activation;
    await deactivateKeepAwakeTag(this.tag).catch(() => {});
  }
}
