import { Platform } from 'react-native';
import type { DeviceContacts } from './deviceContacts';
import { toDevicePermission } from './devicePermission';

export type * from './deviceContacts';

/**
 * Loads the library on demand, since it needs its native half at once. Only apps for iOS contain that, and only while
 * DEVICE_CONNECTORS_AVAILABLE is true.
 */
export async function loadDeviceContacts(): Promise<DeviceContacts | null> {
  if (Platform.OS !== 'ios') return null;
  const library = await import('expo-contacts');
  const { Contact, ContactField, ContactsSortOrder } = library;
  const fields = [
    ContactField.FULL_NAME,
    ContactField.GIVEN_NAME,
    ContactField.FAMILY_NAME,
    ContactField.COMPANY,
    ContactField.JOB_TITLE,
    ContactField.PHONES,
    ContactField.EMAILS,
  ] as const;
  return {
    permission: async () => toDevicePermission((await library.getPermissionsAsync()).status),
    requestPermission: async () => toDevicePermission((await library.requestPermissionsAsync()).status),
    access: async () => (await library.getPermissionsAsync()).accessPrivileges,
    async page(offset, size) {
      const sortOrder = ContactsSortOrder.GivenName;
      const found = await Contact.getAllDetails(fields, { offset, limit: size, sortOrder });
      const contacts = found.map((contact) => ({
        id: contact.id,
        name: contact.fullName,
        firstName: contact.givenName,
        lastName: contact.familyName,
        company: contact.company,
        jobTitle: contact.jobTitle,
        phones: contact.phones.map((phone) => phone.number),
        emails: contact.emails.map((email) => email.address),
      }));
      return { contacts, hasNextPage: found.length === size };
    },
  };
}
