/** The phone's own side of streaming: an HTTP server on its loopback address. Only phone builds may have it. */
export type ProxyRequest = {
  /** Names the request in every answer to it. */
  uuid: string;
  /** Includes the query. */
  path: string;
  method: string;
  headers: Record<string, string>;
};

export type FileStreamModule = {
  /** Listens on this port of 127.0.0.1, and nowhere else. */
  start(port: number): Promise<{ ok: boolean; port?: number; error?: string }>;
  stop(): Promise<unknown>;
  /** Requests for this path go to the app. All others are answered without it. */
  addRoute(path: string): unknown;
  addListener(event: 'onRequest', listener: (request: ProxyRequest) => void): { remove(): void };
  /** Sends a whole response. If one has already begun, this only ends the connection. */
  respond(
    uuid: string,
    status: number,
    statusText: string,
    headers: Record<string, string>,
    body: Uint8Array<ArrayBuffer>,
  ): unknown;
  beginResponse?(uuid: string, status: number, statusText: string, headers: Record<string, string>): unknown;
  /** Settles once the player can take more, and fails once it has gone. */
  appendResponse?(uuid: string, bytes: Uint8Array<ArrayBuffer>): unknown;
  endResponse?(uuid: string): unknown;
};

export function fileStreamModule(): FileStreamModule | null {
  return null;
}
