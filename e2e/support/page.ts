/** What tests see and press on any page. */
import type { Locator, Page } from 'playwright-core';

/** A screen stays in the page, hidden, under those that were opened from it. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

export const answerDialog = (page: Page, button: string) =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();

/** What a framed page hears once a neighbour has posted "forged" to every frame of the window, and it "own" to itself. */
export async function heardInFrame(page: Page, body: Locator): Promise<unknown> {
  await body.evaluate(() => {
    const heard: unknown[] = [];
    Reflect.set(window, 'heard', heard);
    addEventListener('message', ({ data }) => heard.push(data));
  });
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const addFrame = (script: string) => {
          const frame = document.createElement('iframe');
          frame.setAttribute('sandbox', 'allow-scripts');
          frame.srcdoc = `<script>${script}</script>`;
          document.body.append(frame);
          return frame;
        };
        // One that listens to anybody.
        const witness = addFrame(`onmessage = ({ data }) => parent.postMessage('heard ' + data, '*')`);
        addEventListener('message', ({ data }) => data === 'heard forged' && resolve());
        witness.onload = () =>
          addFrame(`for (let i = 0; i < top.length; i++) top[i].postMessage('forged', '*')`);
      }),
  );
  return body.evaluate(async () => {
    const heardOwn = new Promise((resolve) => addEventListener('message', resolve));
    window.postMessage('own', '*');
    await heardOwn;
    return Reflect.get(window, 'heard');
  });
}
