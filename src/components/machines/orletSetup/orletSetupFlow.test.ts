/*
 * Runs the setup flow against practice boxes behind a simulated Bluetooth central. The helpers act
 * as the user, and `reach` waits until the store shows a certain kind of state. The flow, the
 * boxes and the central are created anew before each test, and afterwards the screen is left and
 * no search or connection may remain.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createPracticeBluetooth,
  type PracticeBluetooth,
  PracticeBox,
  WRONG_PASSWORD,
} from '@/components/dev/practiceBox';
import { replaceBluetoothCentral } from '@/orlet/provisionClient';
import { ORLET_ENROLL_UUID, type WifiNetwork } from '@/orlet/provisionProtocol';
import { createOrletSetupFlow, type OrletSetupFlow } from './orletSetupFlow';

const LINK = 'pellu://terminal?a2V5';

/**
 * Clearing the mocks before each test removes their recorded calls but keeps these default
 * answers: signed in, and the box accepted.
 */
const account = {
  accessToken: vi.fn(async (): Promise<string | null> => 'token'),
  confirm: vi.fn(async (_boxName: string) => true),
  approve: vi.fn(async (_token: string, _link: string) => {}),
  refreshMachines: vi.fn(async () => {}),
};

let boxes: [fresh: PracticeBox, wired: PracticeBox];
let bluetooth: PracticeBluetooth;
let flow: OrletSetupFlow;
let leave: () => void;

/**
 * Overwrites `flow` and `leave`, so a test that begins twice must leave the first flow itself.
 */
function begin(scannedName: string | null = null): void {
  flow = createOrletSetupFlow(account, scannedName);
  leave = flow.start();
}

beforeEach(() => {
  vi.clearAllMocks();
  const surroundings = {
    work: async () => {},
    askToSignIn: async () => ({ url: LINK, approval: new Promise(() => {}) }),
  };
  const makeBox = (name: string, rssi: number) =>
    new PracticeBox({ id: name, name, localName: null, rssi }, surroundings);
  // The order matters to the tests: the first box has no network and goes through the Wi-Fi steps,
  // while the second is plugged in and goes straight to enrolling.
  boxes = [makeBox('Norvo-1a2b', -50), makeBox('Norvo-3c4d', -70)];
  void boxes[1].plugIn();
  bluetooth = createPracticeBluetooth(boxes);
  replaceBluetoothCentral(bluetooth.central);
});

// A test may have left already. Leaving again does no harm, because by then the flow holds no
// search and no handle.
afterEach(() => {
  leave();
  expect(bluetooth.isScanning()).toBe(false);
  expect(bluetooth.connections()).toBe(0);
  replaceBluetoothCentral(undefined);
});

/**
 * A state that is replaced between two polls can be missed, so the tests wait for states in which
 * the flow pauses or ends.
 */
async function reach<Kind extends ReturnType<OrletSetupFlow['state']['getState']>['kind']>(kind: Kind) {
  await vi.waitFor(() => expect(flow.state.getState().kind).toBe(kind), { interval: 1 });
  return flow.state.getState() as Extract<ReturnType<OrletSetupFlow['state']['getState']>, { kind: Kind }>;
}

/**
 * The scan starts with an empty list. expect.fail throws until the box is listed, which makes
 * waitFor try again.
 */
async function tap(name: string): Promise<void> {
  const box = await vi.waitFor(async () => {
    const found = (await reach('scanning')).boxes.find((listed) => listed.name === name);
    return found ?? expect.fail('Not found yet');
  });
  // Not awaited, because `open` may run on through the whole enrolment, while the test follows the
  // states in between.
  void flow.open(box);
}

async function choose(isWanted: (network: WifiNetwork) => boolean): Promise<void> {
  const network = (await reach('pick')).networks.find(isWanted);
  if (!network) return expect.fail('No such network');
  void flow.choose(network);
}

test('a new box joins a network and is added to the account', async () => {
  begin();
  await tap('Norvo-1a2b');
  await choose(({ security }) => security === 'WPA2');
  await reach('password');
  void flow.submitPassword('leeks and beans');
  // The button is pressed a second time before the screen has changed.
  void flow.submitPassword('leeks and beans');
  expect(await reach('done')).toMatchObject({
    alreadyBound: false,
    joined: { ssid: 'Willow House', ip: '192.168.1.42' },
  });
  expect(account.approve.mock.calls).toEqual([['token', LINK]]);
  expect(account.refreshMachines).toHaveBeenCalledOnce();
  // The first submit switches to 'joining' before it awaits anything, so the second finds no
  // 'password' state and returns. The box therefore receives one write.
  expect(boxes[0].written).toHaveLength(1);
});

test('a wrong password returns to the list of networks, and an open network needs none', async () => {
  begin();
  await tap('Norvo-1a2b');
  await choose(({ security }) => security === 'WPA2');
  await reach('password');
  void flow.submitPassword(WRONG_PASSWORD);
  const error = await reach('error');
  expect(error).toMatchObject({ message: '盒子没能连上「Willow House」：密码可能不对', retry: 'pick' });
  void flow.retry(error.retry);
  // This network counts as open, so `choose` joins at once with an empty password and the password
  // step never appears.
  await choose(({ security }) => security === '--');
  expect((await reach('done')).joined?.ssid).toBe('Allotment guests');
});

test('a user who chooses another box can still select the same one', async () => {
  begin();
  await tap('Norvo-1a2b');
  await choose(({ security }) => security === 'WPA2');
  await reach('password');
  void flow.submitPassword(WRONG_PASSWORD);
  await reach('error');
  // A box can't be found while it is connected, so the new scan has to drop the old handle first.
  // Otherwise the next tap would wait in vain.
  void flow.retry('scan');
  await tap('Norvo-1a2b');
  await reach('pick');
});

test('a refused permission leads to the settings', async () => {
  bluetooth.refused = 'nearby-devices';
  begin();
  expect(await reach('error')).toMatchObject({ retry: 'scan', isAccessRefused: true });
});

test('the scanned box opens automatically after the sign-in, and a wired one skips the Wi-Fi', async () => {
  // A blank token is trimmed to nothing and counts as signed out. The value applies once, so the
  // retry gets the normal token and continues on the same connection.
  account.accessToken.mockResolvedValueOnce(' ');
  begin('Norvo-3c4d');
  const error = await reach('error');
  expect(error).toMatchObject({ message: '请先登录 Norvo 账号，再添加盒子', retry: 'enroll' });
  void flow.retry(error.retry);
  expect(await reach('done')).toMatchObject({ joined: null, alreadyBound: false });
});

test('a box that the user rejects is not added, and does not open automatically again', async () => {
  account.confirm.mockResolvedValueOnce(false);
  begin('Norvo-3c4d');
  await vi.waitFor(() => expect(account.confirm.mock.calls).toEqual([['Norvo-3c4d']]));
  // Seeing both boxes listed again shows that the rejected one was found but not opened. The flow
  // remembers that it has opened the scanned box, and only a retry from 'scan' resets this.
  await vi.waitFor(async () => expect((await reach('scanning')).boxes).toHaveLength(2));
  expect(account.approve).not.toHaveBeenCalled();
  await tap('Norvo-3c4d');
  await reach('done');
});

test('a box that belongs to an account already is not approved again', async () => {
  begin();
  await vi.waitFor(async () => expect((await reach('scanning')).boxes).toHaveLength(2));
  // Any enrollment state other than 'offline' skips the networks, and 'bound' also skips the
  // question and the approval.
  boxes[0].notify(ORLET_ENROLL_UUID, '{"state":"bound"}');
  await tap('Norvo-1a2b');
  expect((await reach('done')).alreadyBound).toBe(true);
  expect(account.approve).not.toHaveBeenCalled();
});

test('a network chosen while the box looks for others is kept', async () => {
  begin();
  await tap('Norvo-1a2b');
  await reach('pick');
  // The promise is kept so that the test can let the rescan finish after the choice. Its result is
  // then dropped, because the state is no longer the object that the rescan had shown.
  const rescan = flow.rescan();
  await choose(({ security }) => security === 'WPA2');
  await rescan;
  expect(flow.state.getState().kind).toBe('password');
});

test('leaving at any step closes the connection and the search', async () => {
  begin();
  leave();
  await vi.waitFor(() => expect(bluetooth.isScanning()).toBe(false));

  // Holds the connection attempt open, so that the screen closes during 'connecting'. Once
  // `connect` is called, the flow has to close the box it has just opened.
  let connect = () => {};
  bluetooth.connecting = new Promise((resolve) => {
    connect = resolve;
  });
  begin();
  await tap('Norvo-1a2b');
  await reach('connecting');
  leave();
  connect();
  await vi.waitFor(() => expect(bluetooth.connections()).toBe(0));
  // States are no longer shown after leaving, so the store keeps the last one.
  expect(flow.state.getState().kind).toBe('connecting');
});

test('who leaves while the box prepares its sign-in is not asked about it any more', async () => {
  begin();
  boxes[0].notify(ORLET_ENROLL_UUID, '{"state":"starting"}');
  await tap('Norvo-1a2b');
  await reach('enrolling');
  leave();
  // The request arrives only after the screen has closed, so the user must not be asked to confirm
  // it.
  boxes[0].notify(ORLET_ENROLL_UUID, JSON.stringify({ state: 'waiting', url: LINK }));
  await vi.waitFor(() => expect(bluetooth.connections()).toBe(0));
  expect(account.confirm).not.toHaveBeenCalled();
});
