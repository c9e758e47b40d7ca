/** Draws diagrams in a browser's worker, since the library would block the page's thread for long. */
import { withDeadline } from '@/net/abort';
import { mermaidOptions } from './mermaidPage';

const DRAWING_TIMEOUT_MS = 10_000;

/** Runs in the worker after the library's own script. */
const ANSWER_REQUESTS = `
onmessage = async ({ data: { id, source, width, options } }) => {
  mermaid.initialize(options);
  const answer = await mermaid.render('diagram', source, { availableWidth: width }).catch(() => null);
  postMessage({ id, svg: answer && answer.svg });
};`;

type Answer = { id: number; svg: string | null };

let current: Promise<Worker> | null = null;
let lastId = 0;

/** The drawing as SVG, or null when the library can't read the source. */
export async function drawMermaid(source: string, width: number, isDark: boolean): Promise<string | null> {
  current ??= startWorker();
  const own = current;
  // The next diagram then starts another worker.
  const forget = () => {
    if (current === own) current = null;
  };
  const worker = await own.catch((error) => {
    forget();
    throw error;
  });
  const id = ++lastId;
  const answer = new Promise<string | null>((resolve) => {
    const onMessage = ({ data }: MessageEvent<Answer>) => {
      if (data.id !== id) return;
      worker.removeEventListener('message', onMessage);
      resolve(data.svg);
    };
    worker.addEventListener('message', onMessage);
  });
  worker.postMessage({ id, source, width, options: mermaidOptions(isDark) });
  return withDeadline(answer, DRAWING_TIMEOUT_MS, 'Drawing a diagram', () => {
    forget();
    worker.terminate();
  });
}

async function startWorker(): Promise<Worker> {
  const { default: address } = await import('mermaid/dist/mermaid.min.js');
  const response = await fetch(address);
  if (!response.ok) throw new Error(`No diagram library: ${response.status}`);
  const script = new Blob([await response.blob(), ANSWER_REQUESTS], { type: 'text/javascript' });
  return new Worker(URL.createObjectURL(script));
}
