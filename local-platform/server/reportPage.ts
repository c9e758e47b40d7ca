/**
 * A public page of the Garden Journal, as the plugin's author wrote it. It may read one conversation once the user
 * allows it.
 */
export const REPORT_PAGE = `<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Report</title>
<style>
  html { background: #f7f5ec; color: #26301f; font: 16px/1.5 system-ui, sans-serif; }
  body { max-width: 640px; margin: 0 auto; padding: 16px 24px; }
  h1 { font-size: 20px; }
  blockquote { margin: 0; padding-left: 16px; border-left: 3px solid #15803d; white-space: pre-wrap; overflow-wrap: anywhere; }
</style>
<h1></h1>
<p></p>
<blockquote></blockquote>
<script>
  addEventListener('message', ({ data, ports: [port] }) => {
    if (!data?.__norvoPublicPort) return;
    const show = (selector, text) => { document.querySelector(selector).textContent = text; };
    port.onmessage = ({ data: { id, success, data, error } }) => {
      if (!success) return show('p', error);
      if (id === 'outputs') return show('blockquote', data.at(-1) ?? 'The agent has not answered yet.');
      show('h1', data.title);
      show('p', data.messages + ' messages. The latest reply:');
    };
    for (const id of ['summary', 'outputs']) port.postMessage({ __norvo: true, id, method: 'sessions.' + id });
  });
</script>
</html>`;
