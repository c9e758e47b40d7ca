/*
 * Signs in on a desktop page, sends a message and prints how parts of the answer are styled, with
 * their markup. It then reloads the page and prints the same again, so that the answer as it
 * streamed in can be compared with the one loaded afresh.
 */
import { signIn, startTestApp, DESKTOP } from '../e2e/support/app';
import { chatList, send } from '../e2e/support/chatList';
import { ensureChromium } from './chromium.mjs';
// `hashInputs` leaves this variable out, so setting it doesn't cause a new web build.
process.env.NORVO_CHROMIUM = ensureChromium();
const app = await startTestApp();
const page = await app.open(DESKTOP);
await signIn(page, app.platform.account);
await chatList(page).waitFor();
await send(page, 'markdown fast');
await page.getByText('That was the end of the page').first().waitFor();
await page.waitForTimeout(2500);
const report = async () => console.log(await page.evaluate(() => {
  const out: string[] = [];
  for (const el of document.querySelectorAll('*')) {
    if (el.childElementCount === 0 && /^(inline code|README.md:12|September)$/.test(el.textContent ?? '')) {
      const s = getComputedStyle(el);
      out.push(`${el.textContent} | ${el.tagName} class="${el.className}" style="${el.getAttribute('style')}" font=${s.fontFamily} bg=${s.backgroundColor} pad=${s.paddingLeft}`);
    }
    if (el.childElementCount === 0 && /A quotation stands/.test(el.textContent ?? '')) {
      let p: Element | null = el;
      // Starts at the element itself and climbs to at most five ancestors, as the indent may come
      // from any of them.
      for (let i = 0; i < 6 && p; i++, p = p.parentElement) out.push(`  q ${p.tagName} ${p.className} | ${p.getAttribute('style')} pl=${getComputedStyle(p).paddingLeft}`);
    }
  }
  return out.join('\n');
}));
// Ancestors precede their descendants in the list, so the last match is the innermost of nested
// ones.
await report(); console.log(await page.evaluate(() => [...document.querySelectorAll("[data-testid]")].filter((e) => e.textContent?.includes("An answer can hold")).at(-1)?.innerHTML.slice(0, 3000)));
await page.reload();
await chatList(page).waitFor();
await page.getByText('That was the end of the page').first().waitFor();
await page.waitForTimeout(1500);
console.log('--- after reload');
await report(); console.log(await page.evaluate(() => [...document.querySelectorAll("[data-testid]")].filter((e) => e.textContent?.includes("An answer can hold")).at(-1)?.innerHTML.slice(0, 3000)));
await app.close();
process.exit(0);
