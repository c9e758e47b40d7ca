/** What tests see and press on any page. */
import type { Locator, Page } from 'playwright-core';

/** A screen stays in the page, hidden, under those that were opened from it. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

export const answerDialog = (page: Page, button: string) =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();

/** Chromium gives the first clicks on a new frame to the page around it, so they are repeated until the button has one. */
export async function clickInFrame(button: Locator): Promise<void> {
  const element = await button.elementHandle();
  await element?.evaluate((target: HTMLElement) => {
    target.addEventListener('click', () => target.setAttribute('data-clicked', ''));
  });
  const isClicked = () => element?.evaluate((target: HTMLElement) => target.hasAttribute('data-clicked'));
  do await button.click({ timeout: 1000 }).catch(() => {});
  while (
    // Fails when the click has closed the frame.
    !(await isClicked()?.catch(() => true))
  );
}

/** Which words a framed page hears once a neighbour has posted "forged" to every frame, and the page "own" to itself. */
export async function heardInFrame(page: Page, body: Locator): Promise<unknown> {
  await body.evaluate(() => {
    const heard: unknown[] = [];
    Reflect.set(window, 'heard', heard);
    addEventListener('message', ({ data }) => {
      if (data === 'forged' || data === 'own') heard.push(data);
    });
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
    await new Promise<void>((resolve) => {
      addEventListener('message', ({ data }) => data === 'own' && resolve());
      window.postMessage('own', '*');
    });
    return Reflect.get(window, 'heard');
  });
}
