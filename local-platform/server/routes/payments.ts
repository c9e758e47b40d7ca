/**
 * Payments to an account: on the account's page, where a simulated bank accepts them, and through purchases from an app
 * store. Store signatures aren't checked, since the transactions come from simulated stores.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { accountData } from '../accounts';
import { escaped, htmlPage } from '../htmlPage';
import { checked, json, Refusal, type Reply, type Route } from '../http';
import type { Services } from '../services';

/**
 * The one list of valid amounts: it makes the links on the account's page, and checks both the
 * payment form and the products of the store.
 */
const AMOUNTS_YUAN = [50, 100, 200, 500, 1000];
/**
 * The digits at the end are the amount, so an id that ends in 'cny200' yields '200'.
 */
const PRODUCT = /^com\.norvo\.desktop\.topup\.cny(\d+)$/;
/**
 * The page for late payments spells this out as "ten seconds", so the two must change together.
 */
const SLOW_BANK_MS = 10_000;

/**
 * Form fields arrive as text, so the amount is converted before it is compared: '200' becomes 200
 * and passes, while '75' is refused.
 */
const PaymentSchema = z.object({
  payment: z.string().min(1),
  account: z.string().min(1),
  amount: z.coerce.number().refine((amount) => AMOUNTS_YUAN.includes(amount)),
  how: z.enum(['now', 'late', 'cancel']),
});
const SubmissionSchema = z.object({ signedTransaction: z.string() });
const TransactionSchema = z.object({
  transactionId: z.string().min(1),
  productId: z.string(),
  appAccountToken: z.string(),
  revocationDate: z.number().optional(),
});

export function paymentRoutes({ store, balance, accounts }: Services): Route[] {
  const balanceOf = (userId: string) =>
    `<p>Balance: <b>¥${balance.of(userId).balanceYuan.toFixed(2)}</b></p>`;

  // Handles the sent form. Cancelling returns before `balance.pay`, so the payment's id stays
  // unused and the same form can still be paid afterwards.
  const take = ({ payment, account, amount, how }: z.infer<typeof PaymentSchema>): Reply => {
    const page = (title: string, text: string) =>
      htmlPage(title, `<p>${text}</p>${balanceOf(account)}<a href="/console">Back to the account</a>`);
    if (how === 'cancel') return page('Cancelled', 'Nothing was charged.');
    const arrivesAt = Date.now() + (how === 'late' ? SLOW_BANK_MS : 0);
    // The id was made when the form was drawn, so pressing Pay twice sends the same one, and the
    // second call returns false. The prefix keeps bank payments apart from those of the store,
    // which start with 'apple-'.
    const isFirst = balance.pay(`bank-${payment}`, account, amount, arrivesAt);
    if (!isFirst) return page('Paid already', 'This payment was confirmed before. It counts once.');
    if (how === 'late') return page('On its way', `The bank confirms the ¥${amount} in ten seconds.`);
    return page('Paid', `¥${amount} are on your account.`);
  };

  // Makes the token at the first request and returns the same one from then on. It must not
  // change, because purchases that carry an earlier token would be refused as belonging to another
  // account.
  const accountToken = (userId: string): string => {
    const key = `${accountData(userId)}store-token`;
    const token = store.get<string>(key) ?? randomUUID();
    store.set(key, token);
    return token;
  };

  return [
    {
      method: 'GET',
      path: '/console',
      // The browser isn't signed in here, so the page lists every account.
      open: () => {
        // Neighbours get no section and so no links for paying.
        const payers = accounts.all().filter(({ isNeighbour }) => !isNeighbour);
        const sections = payers.map(({ userId, email }) => {
          const links = AMOUNTS_YUAN.map(
            (amount) => `<a href="/console/pay?account=${userId}&amount=${amount}">Add ¥${amount}</a>`,
          );
          return `<p>${escaped(email)}</p>${balanceOf(userId)}${links.join('')}`;
        });
        return htmlPage('Your account', sections.join('<hr>'));
      },
    },
    {
      method: 'GET',
      path: '/console/pay',
      // Each opening of this page draws a new payment id, so reloading it starts a separate
      // payment, while sending one form again repeats the old one.
      open: ({ query }) => {
        const [account, amount] = ['account', 'amount'].map((name) => escaped(query.get(name) ?? ''));
        return htmlPage(
          `Pay ¥${amount}`,
          `<p>The bank is pretended, and so is the money.</p>
<form method="post" action="/console/pay">
<input type="hidden" name="payment" value="${randomUUID()}">
<input type="hidden" name="account" value="${account}"><input type="hidden" name="amount" value="${amount}">
<button class="primary" name="how" value="now">Pay</button>
<button name="how" value="late">Pay through a slow bank</button>
<button class="quiet" name="how" value="cancel">Cancel</button></form>`,
        );
      },
    },
    { method: 'POST', path: '/console/pay', open: ({ body }) => take(checked(PaymentSchema, body)) },

    {
      method: 'POST',
      path: '/v1/iap/apple/account-token',
      signedIn: (_, userId) => json({ appAccountToken: accountToken(userId) }),
    },
    {
      method: 'POST',
      path: '/v1/iap/apple/transactions',
      signedIn: ({ body }, userId) => {
        const transaction = readTransaction(checked(SubmissionSchema, body).signedTransaction);
        const { transactionId, productId, appAccountToken, revocationDate } = transaction;
        // An id that doesn't match gives undefined and then NaN, which isn't in the list. Unknown
        // ids and unlisted amounts thus end in the same refusal.
        const creditedYuan = Number(PRODUCT.exec(productId)?.[1]);
        if (!AMOUNTS_YUAN.includes(creditedYuan)) throw refusal(400, 'unknown_product');
        if (revocationDate !== undefined) throw refusal(400, 'revoked');
        if (appAccountToken !== accountToken(userId)) throw refusal(409, 'account_mismatch');
        const id = `apple-${transactionId}`;
        // A transaction that isn't recorded yet falls back to the caller's own id and passes. One
        // that is recorded for somebody else is refused before anything is credited.
        if ((balance.payment(id)?.userId ?? userId) !== userId) throw refusal(409, 'owned_by_other_account');
        // A client may send a transaction again: the repeat succeeds, with `creditedYuan` 0 and
        // `alreadyCredited` true.
        const isFirst = balance.pay(id, userId, creditedYuan);
        const { balanceYuan } = balance.of(userId);
        return json({ creditedYuan: isFirst ? creditedYuan : 0, balanceYuan, alreadyCredited: !isFirst });
      },
    },
  ];
}

/** The second part of a signed transaction is its content. */
function readTransaction(signed: string): z.infer<typeof TransactionSchema> {
  // A missing part, broken JSON and wrong fields all throw in here, and all become the same
  // 'malformed' refusal.
  try {
    const content = Buffer.from(signed.split('.')[1] ?? '', 'base64url').toString();
    return TransactionSchema.parse(JSON.parse(content));
  } catch {
    throw refusal(400, 'malformed');
  }
}

function refusal(status: number, code: string): Refusal {
  return new Refusal(status, { code, error: `The transaction was refused: ${code}` });
}
