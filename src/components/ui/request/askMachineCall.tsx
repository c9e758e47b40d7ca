/** Asks the user before an interface or a link makes a computer do something: which computer, what, and with which values. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { createStore, useStore } from 'zustand';
import type { DetailRow } from '@/attention/cardTitles';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { Modal } from '@/modal';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { captureAccount } from '@/sync/server/captureAccount';
import { useMachine } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { jsonStart } from '@/utils/json';
import { AppModalBody, AppModalFooter, AppModalHeader } from '../modalCard/AppModalZones';
import { GlassCard } from '../modalCard/GlassCard';
import { ModalButton } from '../modalCard/ModalButton';
import { Text } from '../Text';
import { DetailRows } from './DetailRows';

/**
 * Who speaks in a place of a conversation: its agent, or an MCP tool that answered the agent. The place decides this,
 * never the text, which could claim anything.
 */
export type InterfaceAuthor = 'agent' | 'tool';

export type MachineCall = {
  machineId: string;
  /** The conversation for which the machine works. */
  sessionId?: string;
  /** Missing for a tool of an MCP server. */
  pluginId?: string;
  /** The tool, or the plugin's method. */
  name: string;
  values: Readonly<Record<string, unknown>>;
};

export type CallOrigin = {
  /** Whose interface makes the call, if it is not a link. */
  author?: InterfaceAuthor;
  /** Any website can open such a link, so each one is asked about. */
  isOutside?: boolean;
  /** For a control that the user may still be moving, such as a slider: its next call takes the place of this one. */
  isControl?: boolean;
};

type Question = {
  call: MachineCall;
  from: CallOrigin;
  rows: readonly DetailRow[];
  isSameAccount: () => boolean;
  answer: (isAllowed: boolean) => void;
};

const shown = createStore<{ question: Question | null }>(() => ({ question: null }));
/** The calls that came while another was asked about, in their order. */
let waiting: readonly Question[] = [];
/** A page may ask for hundreds of calls at one press. Without a limit, it would keep the user from the app. */
const WAITING_MAX = 9;

/**
 * False if the user said no, and also if a later value of the same control came before the answer, or if too many calls
 * were waiting already.
 */
export async function askMachineCall(call: MachineCall, from: CallOrigin): Promise<boolean> {
  if (isAllowed(call, from)) return true;
  const isSameAccount = captureAccount();
  const rows = valueRows(call.values);
  const isAgreed = await new Promise<boolean>((answer) => ask({ call, from, rows, isSameAccount, answer }));
  return isAgreed && isSameAccount();
}

function ask(question: Question): void {
  const { question: current } = shown.getState();
  if (!current) {
    show(question);
    return;
  }
  const line = [current, ...waiting];
  const earlier = line.find((other) => isNextValueOf(other, question));
  if (earlier) {
    earlier.answer(false);
    if (earlier === current) shown.setState({ question });
    else waiting = waiting.map((other) => (other === earlier ? question : other));
  } else if (
    waiting.length === WAITING_MAX ||
    // Such as by a double click, which wants it once.
    line.some(({ call }) => callKey(call) === callKey(question.call))
  ) {
    question.answer(false);
  } else {
    waiting = [...waiting, question];
  }
}

function isNextValueOf(current: Question, next: Question): boolean {
  return (
    current.from.isControl === true &&
    next.from.isControl === true &&
    toolKey(current.call) === toolKey(next.call)
  );
}

function show(question: Question): void {
  shown.setState({ question });
  const id = Modal.show({ component: MachineCallQuestion, props: {}, onClosed: goOn });
  if (!id) goOn();
}

function goOn(): void {
  // After an answer this changes nothing.
  shown.getState().question?.answer(false);
  shown.setState({ question: null });
  const [next, ...others] = waiting;
  waiting = others;
  if (!next) return;
  if (next.isSameAccount() && !isAllowed(next.call, next.from)) {
    show(next);
  } else {
    // Allowed meanwhile, or of an account that has ended, for which every answer is a no.
    next.answer(true);
    goOn();
  }
}

/** What the user doesn't want to be asked about again. It ends with the account, and with the app. */
let allowed = { keys: new Set<string>(), isSameAccount: captureAccount() };

function isAllowed(call: MachineCall, from: CallOrigin): boolean {
  if (!allowed.isSameAccount()) allowed = { keys: new Set(), isSameAccount: captureAccount() };
  if (from.isOutside || allowed.keys.size === 0) return false;
  return allowed.keys.has(callKey(call)) || (isOwnTool(call, from) && allowed.keys.has(toolKey(call)));
}

/** The agent may call the tool anyway, so its forms ask only once for all their values. */
function isOwnTool({ pluginId }: MachineCall, { author }: CallOrigin): boolean {
  return author === 'agent' && pluginId === undefined;
}

const toolKey = ({ machineId, sessionId, pluginId, name }: MachineCall) =>
  JSON.stringify([machineId, sessionId, pluginId, name]);

const callKey = (call: MachineCall) => JSON.stringify([toolKey(call), call.values]);

function MachineCallQuestion({ onClose }: { onClose: () => void }) {
  const question = useStore(shown, (state) => state.question);
  return question && <QuestionCard question={question} onClose={onClose} />;
}

function QuestionCard({ question, onClose }: { question: Question; onClose: () => void }) {
  const { call, from, rows, answer } = question;
  const { machineId, sessionId, pluginId, name } = call;
  const machine = useMachine(machineId);
  const isNarrow = !useIsTablet();
  const isForTool = isOwnTool(call, from);

  useEffect(
    () =>
      storage.subscribe(({ sessions }, before) => {
        if (sessionId && before.sessions.has(sessionId) && !sessions.has(sessionId)) onClose();
      }),
    [sessionId, onClose],
  );
  const allow = () => {
    answer(true);
    onClose();
  };
  const allowAlways = () => {
    allowed.keys.add(isForTool ? toolKey(call) : callKey(call));
    allow();
  };

  return (
    <GlassCard style={styles.card} testID="machine-call">
      <AppModalHeader
        title={t('machineCall.title')}
        subtitle={from.isOutside ? t('machineCall.fromOutside') : undefined}
        onClose={onClose}
      />
      <AppModalBody>
        <View style={styles.body}>
          <DetailRows
            rows={[
              {
                label: t('machineCall.computer'),
                value: machine ? getMachineDisplayName(machine) : machineId,
              },
              ...(pluginId === undefined
                ? [{ label: t('i18nWobba.tool'), value: name, monospace: true }]
                : [
                    { label: t('plugins.title'), value: pluginId, monospace: true },
                    { label: t('machineCall.action'), value: name, monospace: true },
                  ]),
            ]}
          />
          <DetailRows rows={rows} testID="machine-call-values" />
          {!from.isOutside && (
            <Text style={styles.hint}>
              {t(isForTool ? 'machineCall.againForTool' : 'machineCall.againForCall')}
            </Text>
          )}
        </View>
        {/* Below the values, so that whoever presses has seen them to the end. Other values need to be seen anew. */}
        <AppModalFooter unasked={question} stacked={isNarrow && !from.isOutside}>
          <ModalButton variant="secondary" label={t('common.no')} onPress={onClose} />
          {!from.isOutside && (
            <ModalButton
              variant="secondary"
              label={t('claude.permissions.yesForTool')}
              onPress={allowAlways}
            />
          )}
          <ModalButton label={t('common.yes')} onPress={allow} />
        </AppModalFooter>
      </AppModalBody>
    </GlassCard>
  );
}

/** Most values that get rows of their own. */
const ROWS_MAX = 30;
/** A longer value fills several lines, and could push the others off the screen. */
const SHORT_CHARS = 100;

/** All values whole, also empty ones, and the short ones first. */
function valueRows(values: MachineCall['values']): DetailRow[] {
  const fields = Object.entries(values).filter(([, value]) => value !== undefined);
  const row = (label: string, value: unknown) => ({
    label,
    value: typeof value === 'string' && value ? value : jsonStart(value, Number.POSITIVE_INFINITY, '  '),
    monospace: true,
  });
  const rows = fields.slice(0, ROWS_MAX).map(([name, value]) => row(name, value));
  return [
    ...rows.filter(({ value }) => value.length <= SHORT_CHARS),
    ...rows.filter(({ value }) => value.length > SHORT_CHARS),
    ...(fields.length > ROWS_MAX ? [row('…', Object.fromEntries(fields.slice(ROWS_MAX)))] : []),
  ];
}

const styles = StyleSheet.create((theme) => ({
  card: { width: '100%', maxWidth: ui.content.dialog },
  body: { gap: ui.space[3], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
