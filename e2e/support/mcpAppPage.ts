/** The page of an MCP App, written with the protocol's own client. Its test bundles it into one script. */
import { App } from '@modelcontextprotocol/ext-apps';

const app = new App({ name: 'Clock', version: '1.0.0' });

const show = (text: string) =>
  document.body.append(Object.assign(document.createElement('p'), { textContent: text }));
const offer = (label: string, act: () => Promise<unknown>) => {
  const button = Object.assign(document.createElement('button'), { textContent: label });
  button.onclick = () =>
    act().then(
      (answer) => show(`${label}: ${JSON.stringify(answer)}`),
      (error) => show(`${label} failed: ${error}`),
    );
  document.body.append(button);
};

offer('Time', () => app.callServerTool({ name: 'local_time', arguments: { zone: 'Europe/Oslo' } }));
offer('Other tool', () => app.callServerTool({ name: 'forbidden', arguments: {} }));
offer('Link', () => app.openLink({ url: 'https://example.com/' }));
offer('Message', () =>
  app.sendMessage({ role: 'user', content: [{ type: 'text', text: 'What about tomorrow?' }] }),
);
app.onhostcontextchanged = ({ theme }) => show(`theme is now ${theme}`);
app.connect().then(
  () => show(`connected to ${app.getHostVersion()?.name}, theme ${app.getHostContext()?.theme}`),
  (error) => show(`not connected: ${error}`),
);
