/** How soon a browser shows the first screen, and how much it loads for it. */
import { DESKTOP, signIn, startTestApp } from '../e2e/support/app';
import {
  FIRST_ROW,
  type FirstLoad,
  HOME_MAX_GZIP_KB,
  SIGNED_OUT_MAX_GZIP_KB,
  scriptsBefore,
} from '../e2e/support/firstLoad';
import { type Measurement, medianMs } from './measure';

/**
 * The median of seven rounds is reported, so one slow round hardly moves the result.
 */
const ROUNDS = 7;
const SIGN_IN_FORM = '[data-testid=browser-oauth-entry]';

const sizeLine = ({ files, gzipKb, sentKb }: FirstLoad) =>
  `${gzipKb} kB of gzip, ${sentKb} kB sent; scripts: ${files.length}`;

export const measurements: Measurement[] = [
  {
    name: 'first screen, signed out, nothing cached',
    wanted: `at most ${SIGNED_OUT_MAX_GZIP_KB} kB of gzip`,
    run: async () => {
      const app = await startTestApp();
      // Each round opens a page of its own and waits for the form. Closing the page falls inside
      // the timed function too.
      const time = await medianMs(ROUNDS, async () => {
        const page = await app.open();
        await page.locator(SIGN_IN_FORM).waitFor();
        await page.close();
      });
      // The scripts are counted on one more page, since the timed rounds have closed theirs.
      const scripts = await scriptsBefore(await app.open(), SIGN_IN_FORM);
      await app.close();
      return [`${Math.round(time)} ms`, sizeLine(scripts)];
    },
  },
  {
    name: 'home with its conversation, signed in, reloaded',
    wanted: `at most ${HOME_MAX_GZIP_KB} kB of gzip`,
    run: async () => {
      const app = await startTestApp();
      const page = await app.open(DESKTOP);
      const firstRow = page.locator(FIRST_ROW).first();
      await signIn(page, app.platform.account);
      // The first load after the sign-in is waited for here, outside the timing, so the rounds
      // measure reloads only.
      await firstRow.waitFor();
      const time = await medianMs(ROUNDS, async () => {
        // Waiting for the commit makes sure that the old document is gone, so its row can't end
        // the next wait. The default would also wait for the load event and could add time after
        // the row is there.
        await page.reload({ waitUntil: 'commit' });
        await firstRow.waitFor();
      });
      const scripts = await scriptsBefore(page, FIRST_ROW);
      await app.close();
      return [`${Math.round(time)} ms`, sizeLine(scripts)];
    },
  },
];
