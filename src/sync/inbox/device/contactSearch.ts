/** Finds people in the phone's address book, which can only be read page by page. */
import type { DeviceContact, DeviceContacts } from '@/platform/deviceContacts';

export type ContactRecord = {
  id: string;
  name: string;
  company: string | null;
  jobTitle: string | null;
  phones: string[];
  emails: string[];
};

const PAGE_SIZE = 500;
/**
 * Bounds the search at 20,000 / 500 = 40 pages, even if the book keeps reporting a next page.
 */
const MAX_CONTACTS = 20_000;
/** Fewer digits would be found in almost every phone number. */
const MIN_PHONE_DIGITS = 3;

/**
 * Filters here, page after page, and keeps the order of the book. An empty query matches nobody
 * but still reads the pages.
 */
export async function searchDeviceContacts(
  book: Pick<DeviceContacts, 'page'>,
  query: string,
  most: number,
): Promise<ContactRecord[]> {
  const found: ContactRecord[] = [];
  for (let offset = 0; offset < MAX_CONTACTS; offset += PAGE_SIZE) {
    const { contacts, hasNextPage } = await book.page(offset, PAGE_SIZE);
    for (const contact of contacts) {
      // Ends within a page, so the result never exceeds `most`.
      if (found.length >= most) return found;
      const record = toRecord(contact);
      if (contactMatches(record, query)) found.push(record);
    }
    if (!hasNextPage || found.length >= most) break;
  }
  return found;
}

function contactMatches(contact: ContactRecord, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  // Every text includes the empty string, so a blank query would match everyone.
  if (!wanted) return false;
  const texts = [contact.name, contact.company ?? '', ...contact.emails];
  if (texts.some((text) => text.toLowerCase().includes(wanted))) return true;
  // Punctuation and spacing don't count: "138-0000" becomes 1380000 and is found in "+86 138 0000
  // 0000". "ab12" leaves two digits, too few to compare with phones.
  const digits = digitsOf(wanted);
  return (
    digits.length >= MIN_PHONE_DIGITS && contact.phones.some((phone) => digitsOf(phone).includes(digits))
  );
}

const digitsOf = (text: string) => text.replace(/\D/g, '');

/**
 * Builds the name from its parts when it is empty, and drops null or empty phones and emails, so
 * that matching only meets strings.
 */
function toRecord(contact: DeviceContact): ContactRecord {
  return {
    id: contact.id ?? '',
    name: contact.name || [contact.firstName, contact.lastName].filter(Boolean).join(' '),
    company: contact.company ?? null,
    jobTitle: contact.jobTitle ?? null,
    phones: contact.phones.flatMap((phone) => phone || []),
    emails: contact.emails.flatMap((email) => email || []),
  };
}
