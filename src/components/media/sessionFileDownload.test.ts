/*
 * Checks when a download stays with the local daemon, when it falls back to the relay, and when it
 * is cancelled. The session operations and `fetch` are replaced, and `beAt` decides which machine
 * this device appears to be, so it has to run before each download under test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { installDaemonTransportHost } from '@/sync/daemonTransport';
import { sessionFileStreamOpen, sessionReadFile, sessionSupportsFileStream } from '@/sync/ops/sessionFiles';
import { downloadSessionFileBytes, sessionDownloadUrl } from './sessionFileDownload';

vi.mock('@/sync/ops/sessionFiles');

const REFUSED = { success: false, error: 'gone' };

/** The session's machine is "m". This device runs a daemon with the given id, or one whose id isn't known yet. */
const beAt = (localMachineId: string | null) =>
  installDaemonTransportHost({
    hasLocalDaemon: () => true,
    localMachineId: async () => localMachineId,
    sessionMachineId: () => 'm',
    probeLocalSession: async () => 'unknown',
  });

// `mockReset` also clears the recorded calls, on which the tests below rely. The size of 6 matches
// the six bytes of "garden", which are "Z2FyZGVu" in Base64.
beforeEach(() => {
  vi.mocked(sessionReadFile).mockReset().mockResolvedValue(REFUSED);
  vi.mocked(sessionFileStreamOpen)
    .mockReset()
    .mockResolvedValue({ success: true, url: 'https://relay.example/1', size: 6 });
  vi.mocked(sessionSupportsFileStream).mockReturnValue(true);
  vi.stubGlobal('fetch', async () => new Response('garden'));
});

it("uses the relay only when this computer's daemon may be the wrong one", async () => {
  beAt('m');
  await expect(downloadSessionFileBytes('s', 'a.png')).rejects.toThrow('gone');
  expect(sessionFileStreamOpen).not.toHaveBeenCalled();
  beAt(null);
  expect(await downloadSessionFileBytes('s', 'a.png')).toBe('Z2FyZGVu');
  // An empty file is a successful read. If it were taken for a failure, the relay would answer
  // with "Z2FyZGVu".
  vi.mocked(sessionReadFile).mockResolvedValue({ success: true, content: '' });
  expect(await downloadSessionFileBytes('s', 'empty')).toBe('');
});

it('stops when nobody needs the file any more, and reports what the machine lacks', async () => {
  beAt('other');
  // Turns false once the stream has been opened, so the download passes its earlier checks and
  // stops before it fetches.
  const owned = { ownsRequest: () => vi.mocked(sessionFileStreamOpen).mock.calls.length === 0 };
  await expect(downloadSessionFileBytes('s', 'a.png', owned)).rejects.toThrow('File download cancelled');
  vi.mocked(sessionSupportsFileStream).mockReturnValue(false);
  await expect(sessionDownloadUrl('s', 'a.png')).rejects.toThrow('Remote file streaming unavailable');
});
