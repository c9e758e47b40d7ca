/** A `fetch` whose answer can be read piece by piece, and cancelled. */
export type StreamingFetch = (
  url: string,
  options: { method?: 'HEAD'; headers?: Record<string, string>; signal?: AbortSignal },
) => Promise<Pick<Response, 'status' | 'headers' | 'body'>>;

/** Not from the browser's cache: what an image view has left there may lack the server's leave for scripts to read it. */
export const streamingFetch: StreamingFetch = (url, options) => fetch(url, { cache: 'no-store', ...options });
