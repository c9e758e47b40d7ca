/** A `fetch` whose answer can be read piece by piece, and cancelled. */
export type StreamingFetch = (
  url: string,
  options: { method?: 'HEAD'; headers?: Record<string, string>; signal?: AbortSignal },
) => Promise<Pick<Response, 'status' | 'headers' | 'body'>>;

/**
 * Bypasses the browser's cache: a response that an image view has stored there may lack the CORS headers that scripts
 * need.
 */
export const streamingFetch: StreamingFetch = (url, options) => fetch(url, { cache: 'no-store', ...options });
