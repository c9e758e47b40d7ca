/** Requests to the server's HTTP interface that keep the socket on the same token. */
import { z } from 'zod';
import { AuthExpiredError } from '@/auth/refreshExchange';
import { ensureFreshAccess, forceRefresh } from '@/auth/tokenRefresh';
import { TokenStorage } from '@/auth/tokenStorage';
import { abortReason, createScopedAbort, raceWithSignal } from '@/net/abort';
import { type ChangeOptions, isRepeatableRequest, withLostAnswer, withLostResponse } from '@/net/lostAnswer';
import { bindResponseLifecycle, DEFAULT_HTTP_TIMEOUT_MS } from '@/net/publicFetch';
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { captureAccount } from '../server/captureAccount';
import { getLocalHostInfo, lacksHostCommand } from './localHost';

export type ServerRequestOptions = RequestInit & ChangeOptions & { timeoutMs?: number };

/** The socket client, as a request uses it. */
export type RequestingSocket = {
  updateToken(token: string): void;
  markAuthExpired(reason: string): void;
  disconnect(): void;
};

/** Identifies this machine in every request. */
const MACHINE_ID_HEADER = 'X-Norvo-Machine-Id';

const CLOUD_REQUEST_COMMAND = 'norvo_cloud_http_request';

const HostAnswerSchema = z.object({
  status: z.number(),
  headers: z.record(z.string(), z.string()).catch({}),
  body: z.string().nullish(),
});

/**
 * Resolves whatever the status. The deadline holds until the answer's body has been read. A change whose answer is lost,
 * or at which the server failed, may have been made: it fails as `UnansweredChange`.
 */
export async function performServerRequest(
  socket: RequestingSocket,
  endpoint: string,
  path: string,
  { timeoutMs = DEFAULT_HTTP_TIMEOUT_MS, signal: parent, ...request }: ServerRequestOptions = {},
): Promise<Response> {
  const { signal, cleanup } = createScopedAbort(parent, timeoutMs);
  const change = { ...request, signal: parent };
  const inTime = <T>(pending: Promise<T>) => raceWithSignal(pending, signal);
  const isSameAccount = captureAccount();
  /** After a wait the token may be another account's or another server's: neither this request nor the socket may use it. */
  const assertSameAccount = () => {
    if (!isSameAccount()) throw new Error('The account or the server has changed since the request began');
  };
  /** Only an expired sign-in and a passed deadline end the request. After any other failure there is a fallback. */
  const stopIfOver = (error: unknown, step: string) => {
    if (error instanceof AuthExpiredError) socket.markAuthExpired(step);
    if (error instanceof AuthExpiredError || signal?.aborted) throw error;
  };

  try {
    if (signal?.aborted) throw abortReason(signal);
    const token = await inTime(ensureFreshAccess()).catch((error: unknown) => {
      stopIfOver(error, 'ensureFreshAccess');
      return TokenStorage.peekCredentials()?.accessToken;
    });
    if (!token?.trim()) {
      socket.disconnect();
      throw new Error('No authentication credentials');
    }
    assertSameAccount();
    socket.updateToken(token);
    const machineId =
      TokenStorage.peekCredentials()?.machineId ?? (await inTime(getLocalHostInfo()))?.machineId;

    const send = (accessToken: string) => {
      assertSameAccount();
      const headers = new Headers(request.headers);
      headers.set('Authorization', `Bearer ${accessToken}`);
      if (machineId) headers.set(MACHINE_ID_HEADER, machineId);
      return withLostResponse(
        sendRequest(endpoint, path, { ...request, headers, signal }, assertSameAccount),
        change,
      );
    };
    let response = await send(token);
    if (response.status === 401) {
      const renewed = await inTime(forceRefresh()).catch((error: unknown) => {
        stopIfOver(error, 'request-401');
        return null;
      });
      // The same token comes back when it can't be renewed for now. Then the refusal stands.
      if (renewed && renewed.accessToken !== token) {
        assertSameAccount();
        socket.updateToken(renewed.accessToken);
        // Cancelling the unread body of the refusal frees its connection.
        response.body?.cancel().catch(() => {});
        response = await send(renewed.accessToken);
      }
    }
    return bindResponseLifecycle(
      response,
      signal,
      cleanup,
      response.ok ? (body) => withLostAnswer(body, change) : undefined,
    );
  } catch (error) {
    cleanup();
    throw error;
  }
}

type OutgoingRequest = RequestInit & ChangeOptions & { headers: Headers; signal: AbortSignal | undefined };

/** On a desktop the host makes the request, over its own connection. Whatever it may have sent counts as sent. */
async function sendRequest(
  endpoint: string,
  path: string,
  request: OutgoingRequest,
  assertSameAccount: () => void,
): Promise<Response> {
  const { signal, body } = request;
  if (insideDesktopHost() && path.startsWith('/v1/') && (typeof body === 'string' || !body)) {
    try {
      return await raceWithSignal(sendByHost(endpoint, path, request), signal);
    } catch (error) {
      const mayGoOn = isRepeatableRequest(request) || lacksHostCommand(error, CLOUD_REQUEST_COMMAND);
      if (signal?.aborted || !mayGoOn) throw error;
      frontendLog(`[apiSocket] daemon cloud request failed path=${path}: ${errorText(error)}`, 'warn');
      assertSameAccount();
    }
  }
  return raceWithSignal(fetch(endpoint + path, request), signal);
}

async function sendByHost(
  endpoint: string,
  path: string,
  { method = 'GET', headers, body }: OutgoingRequest,
): Promise<Response> {
  const answer = HostAnswerSchema.parse(
    await invokeDesktopHost(CLOUD_REQUEST_COMMAND, {
      args: { endpoint, path, method, headers: headersInitToRecord(headers), body: body ?? undefined },
    }),
  );
  // An empty body is none: some statuses can't have one.
  return new Response(answer.body || null, { status: answer.status, headers: answer.headers });
}

export function headersInitToRecord(headers?: HeadersInit): Record<string, string> {
  const record: Record<string, string> = {};
  new Headers(headers).forEach((value, name) => {
    record[name] = value;
  });
  return record;
}
