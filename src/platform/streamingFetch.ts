/** A `fetch` whose answer can be read piece by piece, and cancelled. */
export type StreamingFetch = (
  url: string,
  options: { method?: 'HEAD'; headers?: Record<string, string>; signal?: AbortSignal },
) => Promise<Pick<Response, 'status' | 'headers' | 'body'>>;

export const streamingFetch: StreamingFetch = (url, options) => fetch(url, options);
