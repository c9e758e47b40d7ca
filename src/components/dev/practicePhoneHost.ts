/** Simulates the agent host that is embedded in some Android phones. */
import type { PhoneUseHost } from '@/components/machines/phoneUse/phoneUseSteps';
import type { PhoneUseStatus } from '@/platform/androidPhoneUse';

/** `askToSignIn` resolves with the link by which the phone's machine requests access to an account. */
export function createPracticePhoneHost(askToSignIn: () => Promise<string>): PhoneUseHost {
  // All methods of the returned host read and change this one object, so a host keeps its state
  // across calls and two hosts share nothing.
  const status: PhoneUseStatus = {
    hostRunning: false,
    authStatus: { accountAuthenticated: false },
    localHostInfo: { machineId: 'practice-phone', host: 'localhost' },
  };
  // Sets the permission fields together, so that no status shows half a grant. Revoking overwrites
  // the display 7 with undefined.
  const allow = (isAllowed: boolean) =>
    Object.assign(status, {
      platform: { attached: isAllowed, displayId: isAllowed ? 7 : undefined },
      accessibilityConnected: isAllowed,
      batteryOptimizationExempt: isAllowed,
    });
  return {
    start: async () => {
      status.hostRunning = true;
    },
    // A deep copy keeps a status that a caller has stored from changing with the next call.
    status: async () => structuredClone(status),
    bootstrap: async () => {
      allow(true);
      return { ok: true, appliedCapabilities: ['accessibility', 'battery'] };
    },
    revoke: async () => {
      allow(false);
      return { permissionResult: 'accessibility' };
    },
    showCapsule: async (isShown) => {
      status.overlayEnabled = isShown;
    },
    bindAccount: async () => {
      // If this rejects, the next line is skipped and the account's status stays as it was.
      const qrUrl = await askToSignIn();
      status.authStatus = { accountAuthenticated: true };
      return { qrUrl };
    },
  };
}
