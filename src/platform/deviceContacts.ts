/** The phone's address book. Only phones have one. */
import type { DevicePermission } from './devicePermission';

/** iOS lets the user share some contacts only. */
export type ContactsAccess = 'all' | 'limited' | 'none';

export type DeviceContact = {
  id?: string;
  name?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  company?: string | null;
  jobTitle?: string | null;
  phones: readonly (string | null | undefined)[];
  emails: readonly (string | null | undefined)[];
};

export type DeviceContacts = {
  permission(): Promise<DevicePermission>;
  requestPermission(): Promise<DevicePermission>;
  /** Undefined where the system knows no levels. */
  access(): Promise<ContactsAccess | undefined>;
  /** Sorted by first name. */
  page(offset: number, size: number): Promise<{ contacts: DeviceContact[]; hasNextPage: boolean }>;
};

export async function loadDeviceContacts(): Promise<DeviceContacts | null> {
  return null;
}
