import { machines as simplified } from '../zhHans/machines';

/** The approval of a device has one Chinese wording. */
export const machines = { deviceApproval: simplified.deviceApproval };
