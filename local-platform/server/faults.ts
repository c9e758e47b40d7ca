/** Faults on demand: the ways in which a test, or a person with curl, can make the platform misbehave. */
import { z } from 'zod';
import { type MachineCondition, MachineConditionSchema, OperationError } from '../contract';
import { type DesktopFaults, DesktopFaultsSchema, NO_DESKTOP_FAULTS } from './desktopFaults';

const PlannedAnswerSchema = z.strictObject({
  /**
   * The path of an HTTP request ("/v1/machines") or the name of an operation or a desktop host command; "*" for every
   * operation and command.
   */
  to: z.string().min(1),
  times: z.int().min(1).default(1),
  /**
   * The answer is lost: the request, operation or command runs first, and this answer replaces the real one. An HTTP
   * request without `status` and `body` then loses its connection.
   */
  ran: z.boolean().default(false),
  /** How much later the answer comes. Without an answer of its own, the real one is delayed. */
  delayMs: z.int().min(0).default(0),
  /** The status of the answer to an HTTP request. */
  status: z.int().min(200).max(599).optional(),
  /**
   * The body of the answer to an HTTP request. Text is sent unchanged, even if it is garbage, and anything else as
   * JSON.
   */
  body: z.unknown().optional(),
  /** The error text with which an operation or command fails. */
  error: z.string().optional(),
});

const PushFaultSchema = z.strictObject({
  /** Pushed events are delayed by this much, and then sent together. */
  delayMs: z.int().min(0).default(50),
  /** Sends every event twice. */
  repeat: z.boolean().default(false),
  /** Sends the delayed events in reverse order. */
  reverse: z.boolean().default(false),
});

const SpeechBreakSchema = z.strictObject({
  /** The length of the sound after which a stream breaks. */
  afterMs: z.int().min(0),
  /** The number of streams that break. */
  times: z.int().min(1).default(1),
});

export const FaultCommandSchema = z.strictObject({
  /**
   * Disconnects every client, either as a lost network does or on the server's initiative, after which clients don't
   * reconnect by themselves.
   */
  drop: z.enum(['network', 'server']).optional(),
  /** Sockets stay open but transmit nothing in either direction until this is false again. */
  stall: z.boolean().optional(),
  pushes: PushFaultSchema.nullable().optional(),
  /** Refuses this many access tokens, even valid ones. */
  refuseTokens: z.int().min(0).optional(),
  /** Invalidates every access token issued so far. Refresh tokens stay valid. */
  expireTokens: z.literal(true).optional(),
  answer: PlannedAnswerSchema.optional(),
  /** Breaks streams of dictation in the middle without an error. Null ends the fault. */
  speechBreak: SpeechBreakSchema.nullable().optional(),
  machineOffline: z.boolean().optional(),
  /** The condition that the machine's snapshot reports from now on. Null restores the real one. */
  machineCondition: MachineConditionSchema.nullable().optional(),
  /** Changes only the given fields. Null ends a fault. */
  desktop: DesktopFaultsSchema.partial().optional(),
  restart: z.literal(true).optional(),
});

export type FaultCommand = z.input<typeof FaultCommandSchema>;
type PushFault = z.infer<typeof PushFaultSchema>;
export type PlannedAnswer = z.infer<typeof PlannedAnswerSchema>;

/** The active faults, as the other modules of the server read them. */
export type StandingFaults = {
  stalled: boolean;
  pushes: PushFault | null;
  refuseTokens: number;
  answers: PlannedAnswer[];
  speechBreak: z.infer<typeof SpeechBreakSchema> | null;
  machineOfflineSince: number | null;
  machineCondition: MachineCondition | null;
  desktop: DesktopFaults;
};

/** Faults that happen at once and don't last. */
export type FaultActions = {
  dropSockets(how: 'network' | 'server'): void;
  stallSockets(stalled: boolean): void;
  expireTokens(): void;
  announceMachine(): void;
  simulateMachine(condition: MachineCondition): Promise<unknown>;
  announceDaemon(): void;
  restart(): Promise<void>;
};

export type Faults = ReturnType<typeof createFaults>;

export function createFaults(actions: FaultActions) {
  const standing: StandingFaults = {
    stalled: false,
    pushes: null,
    refuseTokens: 0,
    answers: [],
    speechBreak: null,
    machineOfflineSince: null,
    machineCondition: null,
    desktop: NO_DESKTOP_FAULTS,
  };

  const cause = async (command: FaultCommand): Promise<void> => {
    const { desktop, machineCondition, ...ofServer } = FaultCommandSchema.parse(command);
    const { drop, stall, pushes, refuseTokens, expireTokens, answer, speechBreak, machineOffline, restart } =
      ofServer;
    if (pushes !== undefined) standing.pushes = pushes;
    if (refuseTokens !== undefined) standing.refuseTokens = refuseTokens;
    if (answer) standing.answers.push(answer);
    if (speechBreak !== undefined) standing.speechBreak = speechBreak;
    if (expireTokens) actions.expireTokens();
    if (stall !== undefined && stall !== standing.stalled) {
      standing.stalled = stall;
      actions.stallSockets(stall);
    }
    if (machineOffline !== undefined && machineOffline !== (standing.machineOfflineSince !== null)) {
      standing.machineOfflineSince = machineOffline ? Date.now() : null;
      actions.announceMachine();
    }
    if (desktop) {
      const { daemon } = standing.desktop;
      standing.desktop = { ...standing.desktop, ...desktop };
      if (standing.desktop.daemon !== daemon) actions.announceDaemon();
    }
    if (machineCondition !== undefined && machineCondition !== standing.machineCondition) {
      standing.machineCondition = machineCondition;
      await actions.simulateMachine(machineCondition ?? {});
    }
    if (drop) actions.dropSockets(drop);
    if (restart) await actions.restart();
  };

  return {
    standing: standing as Readonly<StandingFaults>,
    cause,

    /** Ends every active fault. */
    async clear(): Promise<void> {
      standing.answers.length = 0;
      await cause({
        stall: false,
        pushes: null,
        refuseTokens: 0,
        speechBreak: null,
        machineOffline: false,
        machineCondition: null,
        desktop: NO_DESKTOP_FAULTS,
      });
    },

    takeTokenRefusal(): boolean {
      if (standing.refuseTokens === 0) return false;
      standing.refuseTokens -= 1;
      return true;
    },

    /** Whether a stream of dictation breaks after this much sound. */
    takeSpeechBreak(receivedMs: number): boolean {
      const { speechBreak } = standing;
      if (!speechBreak || receivedMs < speechBreak.afterMs) return false;
      speechBreak.times -= 1;
      if (speechBreak.times === 0) standing.speechBreak = null;
      return true;
    },

    /**
     * The answer to a request for this path, operation or command: what `run` returns, or the planned answer in the form
     * that `instead` gives it. `instead` returns undefined where the real answer only comes late.
     */
    async answer<Answer>(
      to: string,
      run: () => Promise<Answer>,
      instead: (planned: PlannedAnswer) => Answer | undefined,
    ): Promise<Answer> {
      const planned = standing.answers.find(
        (answer) => answer.to === to || (answer.to === '*' && !to.startsWith('/')),
      );
      if (!planned) return run();
      planned.times -= 1;
      if (planned.times === 0) standing.answers.splice(standing.answers.indexOf(planned), 1);
      const ran = planned.ran ? run() : null;
      await ran?.catch((error: unknown) => {
        // A refusal is lost like any other answer.
        if (!(error instanceof OperationError)) throw error;
      });
      if (planned.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, planned.delayMs));
      const answer = instead(planned);
      return answer === undefined ? (ran ?? run()) : answer;
    },
  };
}
