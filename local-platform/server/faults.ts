/** Faults on demand: what a test, or a person with curl, has the platform do wrong. */
import { z } from 'zod';
import { type MachineCondition, MachineConditionSchema } from '../contract';
import { type DesktopFaults, DesktopFaultsSchema, NO_DESKTOP_FAULTS } from './desktopFaults';

const PlannedAnswerSchema = z.strictObject({
  /**
   * The path of an HTTP request ("/v1/machines") or the name of an operation or a desktop host command; "*" for every
   * operation and command.
   */
  to: z.string().min(1),
  times: z.int().min(1).default(1),
  /** How much later the answer comes; alone, the real one comes late. */
  delayMs: z.int().min(0).default(0),
  /** HTTP only. */
  status: z.int().min(200).max(599).optional(),
  /** Text goes out as it stands, be it rubbish; anything else as JSON. */
  body: z.unknown().optional(),
  /** Operations and commands only: the text of the refusal. */
  error: z.string().optional(),
});

const PushFaultSchema = z.strictObject({
  /** Pushed events are held this long and then sent together. */
  delayMs: z.int().min(0).default(50),
  /** Every event comes twice. */
  repeat: z.boolean().default(false),
  /** Those that were held together come last one first. */
  reverse: z.boolean().default(false),
});

const SpeechBreakSchema = z.strictObject({
  /** How much sound a stream has heard when it breaks. */
  afterMs: z.int().min(0),
  /** How many streams break. */
  times: z.int().min(1).default(1),
});

export const FaultCommandSchema = z.strictObject({
  /** Ends every client's socket: as a lost network does, or by the server's own word, after which a client is on its own. */
  drop: z.enum(['network', 'server']).optional(),
  /** Sockets stay open and fall silent, both ways, until this is false again. */
  stall: z.boolean().optional(),
  pushes: PushFaultSchema.nullable().optional(),
  /** Refuses an access token this many times, whatever it is worth. */
  refuseTokens: z.int().min(0).optional(),
  /** Ends every access token issued so far; refresh tokens stay good. */
  expireTokens: z.literal(true).optional(),
  answer: PlannedAnswerSchema.optional(),
  /** Streams of dictation break in the middle, without a word; null ends it. */
  speechBreak: SpeechBreakSchema.nullable().optional(),
  machineOffline: z.boolean().optional(),
  /** What the machine's snapshot tells from now on; null for the truth. */
  machineCondition: MachineConditionSchema.nullable().optional(),
  /** What is named is changed; null ends it. */
  desktop: DesktopFaultsSchema.partial().optional(),
  restart: z.literal(true).optional(),
});

export type FaultCommand = z.input<typeof FaultCommandSchema>;
export type PushFault = z.infer<typeof PushFaultSchema>;
export type PlannedAnswer = z.infer<typeof PlannedAnswerSchema>;

/** The faults in force, as the rooms of the server look at them. */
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

/** What the platform does at once when it is told to. */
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

    /** Ends every standing fault. */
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

    /** Whether a stream of dictation that has heard this much breaks now. */
    takeSpeechBreak(heardMs: number): boolean {
      const { speechBreak } = standing;
      if (!speechBreak || heardMs < speechBreak.afterMs) return false;
      speechBreak.times -= 1;
      if (speechBreak.times === 0) standing.speechBreak = null;
      return true;
    },

    /** The planned answer to this path or operation, after its delay. */
    async takeAnswer(to: string): Promise<PlannedAnswer | null> {
      const answer = standing.answers.find(
        (planned) => planned.to === to || (planned.to === '*' && !to.startsWith('/')),
      );
      if (!answer) return null;
      answer.times -= 1;
      if (answer.times === 0) standing.answers.splice(standing.answers.indexOf(answer), 1);
      if (answer.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, answer.delayMs));
      return answer;
    },
  };
}
