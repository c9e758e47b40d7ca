/** The page of the Garden Journal, as the plugin's author wrote it. It talks to the app with messages. */
export const JOURNAL_PAGE = `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Garden Journal</title>
<style>
  html { background: #f7f5ec; color: #26301f; font: 16px/1.5 system-ui, sans-serif; }
  body { max-width: 640px; margin: 0 auto; padding: 24px; }
  article { position: relative; margin: 0 0 16px; padding: 16px 56px 16px 16px; border-radius: 12px; background: #fff; box-shadow: 0 1px 3px #0002; white-space: pre-wrap; overflow-wrap: anywhere; }
  button { position: absolute; top: 8px; right: 8px; width: 40px; height: 40px; border: 0; border-radius: 20px; background: none; color: inherit; font-size: 20px; cursor: pointer; }
  button:hover { background: #0001; }
  p { text-align: center; opacity: .75; }
  @media (prefers-color-scheme: dark) {
    html { background: #1d2119; color: #e6eadf; }
    article { background: #2a3024; }
    button:hover { background: #fff2; }
  }
</style>
<main></main>
<script>
  const waiting = new Map();
  addEventListener('message', ({ data }) => {
    let reply;
    try { reply = JSON.parse(data); } catch { return; }
    if (!reply?.__norvoReply) return;
    waiting.get(reply.id)?.(reply);
    waiting.delete(reply.id);
  });
  function call(method, params = {}) {
    const id = crypto.randomUUID?.() ?? String(Math.random());
    window.ReactNativeWebView.postMessage(JSON.stringify({ __norvo: true, id, method, params }));
    return new Promise((resolve) => waiting.set(id, resolve));
  }
  const main = document.querySelector('main');
  function element(name, text) {
    return Object.assign(document.createElement(name), { textContent: text });
  }
  function show({ success, data, error }) {
    if (!success) return main.replaceChildren(element('p', error));
    if (!data.length) return main.replaceChildren(element('p', 'Nothing is kept yet. The button “Keep in the journal” under a reply puts it here.'));
    main.replaceChildren(...data.map(({ id, text }) => {
      const entry = element('article', text);
      const remove = element('button', '×');
      remove.ariaLabel = 'Remove';
      remove.onclick = () => call('remove', { id }).then(show);
      entry.append(remove);
      return entry;
    }));
  }
  call('list').then(show);
</script>
</html>`;
