/**
 * The HTML page that renders a PDF. It runs in the sandbox and contains the library, since no browser's own viewer can
 * be shown there and Android's web view has none. The app posts the file to it in pieces, then an empty text. After
 * that, the app only answers its requests.
 */

import { isJsonObject } from '@/utils/json';
import { scriptJson } from '@/utils/scriptJson';

/** The source of the library's two modules. */
export type PdfLibrary = { main: string; worker: string };

const EXPORTS = /export\s*\{([^}]*)\};?\s*$/;

export type PdfPageMessage =
  | { type: 'listening' | 'shown' }
  | { type: 'failed'; error: string }
  | { type: 'link'; href: string }
  /** Expects a `characterMapAnswer`. */
  | { type: 'characterMap'; name: string };

export function buildPdfPage({ main, worker }: PdfLibrary): string {
  // Such a page can't import modules, so the library exposes its exports itself.
  const library = main.replace(
    EXPORTS,
    (_all, names: string) => `globalThis.pdfjs={${names.replace(/([\w$]+) as ([\w$]+)/g, '$2:$1')}}`,
  );
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>${STYLE}</style>
</head>
<body>
<main></main>
<nav hidden><output></output><button>−</button><button>+</button></nav>
<script type="module">${library.replaceAll('</script', '<\\/script')}</script>
<script type="module">const WORKER = ${scriptJson(worker.replace(EXPORTS, ''))};
${VIEWER}</script>
</body>
</html>`;
}

/** `data` is the map in Base64. */
export function characterMapAnswer(name: string, data: string | null): string {
  return JSON.stringify({ name, data });
}

/** Null for any other message. */
export function readPdfPageMessage(parsed: unknown): PdfPageMessage | null {
  if (!isJsonObject(parsed)) return null;
  switch (parsed.type) {
    case 'listening':
    case 'shown':
      return { type: parsed.type };
    case 'failed':
      return { type: parsed.type, error: String(parsed.error) };
    case 'link':
      return { type: parsed.type, href: String(parsed.href) };
    case 'characterMap':
      return { type: parsed.type, name: String(parsed.name) };
    default:
      return null;
  }
}

const STYLE = `
/* The app's own background shows around the paper. */
html { color-scheme: light dark; }
body { margin: 0; }
main { display: flex; flex-direction: column; align-items: center; gap: 12px; width: max-content; min-width: 100%;
  box-sizing: border-box; padding: 12px 12px 64px; }
.page { position: relative; background: #fff; box-shadow: 0 1px 4px rgb(0 0 0 / 25%); }
.page > canvas { position: absolute; width: 100%; height: 100%; }
/* The library measures letters on these. */
body > canvas { display: none; }
.page a { position: absolute; cursor: pointer; }
.words { position: absolute; inset: 0; overflow: clip; line-height: 1; text-size-adjust: none; -webkit-text-size-adjust: none; }
.words :is(span, br) { position: absolute; color: transparent; white-space: pre; cursor: text; transform-origin: 0 0; }
.words span.markedContent { top: 0; height: 0; }
.words ::selection { background: rgb(0 90 255 / 25%); }
nav { position: fixed; right: 16px; bottom: 16px; display: flex; align-items: center; padding: 0 4px 0 14px;
  border-radius: 20px; background: Canvas; color: CanvasText; font: 14px system-ui, sans-serif;
  box-shadow: 0 1px 6px rgb(0 0 0 / 30%); }
nav[hidden] { display: none; }
output { margin-right: 6px; font-variant-numeric: tabular-nums; }
button { width: 40px; height: 40px; padding: 0; border: 0; background: none; color: inherit; font-size: 20px; cursor: pointer; }
`;

const VIEWER = `
const PAGE_MAX_WIDTH = 960;
const PIXELS_MAX = 16e6;
const ZOOM = { min: 0.5, max: 6, step: 1.25 };
const bar = document.querySelector('nav');
const scroller = document.scrollingElement;
const say = (message) => parent.postMessage(JSON.stringify(message), '*');
const fail = (error) => say({ type: 'failed', error: String(error) });

const pages = [];
let fileDocument;
let zoom = 1;

const scale = () => {
  const [first] = pages;
  return first ? (Math.min(innerWidth - 24, PAGE_MAX_WIDTH) / first.width) * zoom : 1;
};

function layOut() {
  const factor = scale();
  for (const { element, width, height } of pages) {
    element.style.width = width * factor + 'px';
    element.style.height = height * factor + 'px';
    element.style.setProperty('--scale-factor', factor);
  }
}

/** Keeps the place under the pointer where it is. */
function zoomTo(wanted, x = innerWidth / 2, y = innerHeight / 2) {
  const next = Math.min(ZOOM.max, Math.max(ZOOM.min, wanted));
  const ratio = next / zoom;
  zoom = next;
  const left = (scroller.scrollLeft + x) * ratio - x;
  const top = (scroller.scrollTop + y) * ratio - y;
  layOut();
  scroller.scrollTo(left, top);
  drawSharpSoon();
}

let sharpening;
function drawSharpSoon() {
  clearTimeout(sharpening);
  sharpening = setTimeout(() => {
    for (const page of pages) if (page.isNear) draw(page);
  }, 200);
}

async function draw(page) {
  const turn = (page.turn = (page.turn ?? 0) + 1);
  const isCurrent = () => page.turn === turn && page.isNear;
  page.task?.cancel();
  try {
    const proxy = await fileDocument.getPage(page.number);
    const natural = proxy.getViewport({ scale: 1 });
    if (natural.width !== page.width || natural.height !== page.height) {
      Object.assign(page, { width: natural.width, height: natural.height });
      layOut();
    }
    if (!isCurrent()) return;
    const sharpness = Math.min(devicePixelRatio * scale(), Math.sqrt(PIXELS_MAX / (natural.width * natural.height)));
    const viewport = proxy.getViewport({ scale: sharpness });
    const canvas = document.createElement('canvas');
    canvas.width = Math.floor(viewport.width);
    canvas.height = Math.floor(viewport.height);
    page.task = proxy.render({ canvasContext: canvas.getContext('2d'), viewport });
    await page.task.promise;
    if (!isCurrent()) return;
    page.element.replaceChildren(canvas);
    const words = document.createElement('div');
    words.className = 'words';
    const links = await linksOf(proxy, natural);
    await new pdfjs.TextLayer({
      textContentSource: proxy.streamTextContent(),
      container: words,
      viewport: proxy.getViewport({ scale: scale() }),
    }).render();
    if (isCurrent()) page.element.append(words, ...links);
  } catch (error) {
    if (error?.name !== 'RenderingCancelledException') console.warn(error);
  }
}

async function linksOf(proxy, natural) {
  const links = (await proxy.getAnnotations()).filter(({ subtype, url, dest }) => subtype === 'Link' && (url || dest));
  return links.map(({ rect, url, dest }) => {
    const [x1, y1, x2, y2] = natural.convertToViewportRectangle(rect);
    const link = document.createElement('a');
    const part = (length, whole) => (100 * length) / whole + '%';
    Object.assign(link.style, {
      left: part(Math.min(x1, x2), natural.width),
      top: part(Math.min(y1, y2), natural.height),
      width: part(Math.abs(x2 - x1), natural.width),
      height: part(Math.abs(y2 - y1), natural.height),
    });
    link.onclick = () => (url ? say({ type: 'link', href: url }) : goTo(dest));
    return link;
  });
}

async function goTo(dest) {
  const place = typeof dest === 'string' ? await fileDocument.getDestination(dest) : dest;
  if (!place) return;
  const index = typeof place[0] === 'number' ? place[0] : await fileDocument.getPageIndex(place[0]);
  pages[index]?.element.scrollIntoView();
}

function showPosition() {
  const middle = innerHeight / 2;
  const shown = pages.findLast(({ element }) => element.getBoundingClientRect().top <= middle) ?? pages[0];
  document.querySelector('output').textContent = shown.number + ' / ' + pages.length;
}

function followGestures() {
  const [, out, closer] = bar.children;
  out.onclick = () => zoomTo(zoom / ZOOM.step);
  closer.onclick = () => zoomTo(zoom * ZOOM.step);
  addEventListener('wheel', (event) => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    zoomTo(zoom * Math.exp(-event.deltaY / 300), event.clientX, event.clientY);
  }, { passive: false });
  let pinch;
  const between = ([a, b]) => ({
    distance: Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY),
    x: (a.clientX + b.clientX) / 2,
    y: (a.clientY + b.clientY) / 2,
  });
  addEventListener('touchstart', ({ touches }) => {
    pinch = touches.length === 2 ? { zoom, distance: between(touches).distance } : null;
  });
  addEventListener('touchmove', (event) => {
    if (!pinch || event.touches.length !== 2) return;
    event.preventDefault();
    const { distance, x, y } = between(event.touches);
    zoomTo((pinch.zoom * distance) / pinch.distance, x, y);
  }, { passive: false });
  addEventListener('scroll', showPosition, { passive: true });
  addEventListener('resize', () => { layOut(); drawSharpSoon(); });
}

const bytesOf = (base64) => Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));

/** The promise for each map, with the functions that settle it. */
const maps = new Map();
class CharacterMaps {
  fetch({ name }) {
    if (!maps.has(name)) {
      const map = {};
      map.promise = new Promise((resolve, reject) => Object.assign(map, { resolve, reject }));
      maps.set(name, map);
      say({ type: 'characterMap', name });
    }
    return maps.get(name).promise;
  }
}

function takeMap({ name, data }) {
  const map = maps.get(name);
  if (data) map.resolve({ cMapData: bytesOf(data), isCompressed: true });
  else map.reject(new Error('No character map ' + name));
}

async function show(bytes) {
  fileDocument = await pdfjs.getDocument({
    data: bytes,
    isEvalSupported: false,
    CMapReaderFactory: CharacterMaps,
  }).promise;
  const first = (await fileDocument.getPage(1)).getViewport({ scale: 1 });
  const nearness = new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) {
      const page = pages[target.dataset.index];
      page.isNear = isIntersecting;
      if (isIntersecting) draw(page);
      // A long document would otherwise fill the memory with its pictures.
      else page.element.replaceChildren();
    }
  }, { root: document, rootMargin: '100% 0px' });
  for (let index = 0; index < fileDocument.numPages; index++) {
    const element = document.createElement('div');
    element.className = 'page';
    element.dataset.index = index;
    pages.push({ number: index + 1, element, width: first.width, height: first.height });
  }
  layOut();
  document.querySelector('main').append(...pages.map(({ element }) => element));
  for (const { element } of pages) nearness.observe(element);
  bar.hidden = false;
  showPosition();
  followGestures();
  say({ type: 'shown' });
}

const script = new Blob([WORKER], { type: 'text/javascript' });
const worker = new Worker(URL.createObjectURL(script));
worker.onerror = (event) => fail(event.message || 'The reader did not start');
pdfjs.GlobalWorkerOptions.workerPort = worker;
const pieces = [];
addEventListener('message', ({ data }) => {
  if (data[0] === '{') takeMap(JSON.parse(data));
  else if (data) pieces.push(bytesOf(data));
  else new Blob(pieces.splice(0)).arrayBuffer().then((buffer) => show(new Uint8Array(buffer))).catch(fail);
});
say({ type: 'listening' });
`;
