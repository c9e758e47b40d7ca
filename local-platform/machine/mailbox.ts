/** The one email that this machine's mailbox receives. Its full text is read on request, as from a real mailbox. */

export const MAIL = {
  id: 'seeds-41',
  mailbox: 'INBOX',
  subject: 'Your seeds are on their way',
  from: { name: 'Hazel Seeds', email: 'orders@seeds.example' },
  date: 'Mon, 14 Mar 2022 09:12:00 +0000',
  preview:
    'Hello! Your order 41 has left our barn this morning: tomatoes, climbing beans and a packet of early carrots. Follow it at https://seeds.example/orders/41 (it shows every stop).',
  previewTruncated: true,
  attachments: [{ filename: 'sowing-calendar.pdf' }],
};

const WHOLE_TEXT = `${MAIL.preview}

Sow the carrots first: they don't mind a cold night. The tomatoes want a warm window until the middle of May.

If a packet is missing, answer this mail and we send it again.

Hazel`;

export function readMail(id: unknown) {
  return id === MAIL.id
    ? { success: true, data: { text: WHOLE_TEXT, truncated: false } }
    : { success: false, error: 'message not found' };
}
