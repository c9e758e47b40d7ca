/** The questions that an agent asks within a call, what the user chose, and the answer that goes back. */
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { asJsonObject, isJsonObject, parseJson } from '@/utils/json';
import { textIn } from '../toolRule';

type AskedOption = { label: string; description: string | null };

export type AskedQuestion = {
  /** Also the key of its answer. */
  question: string;
  header: string;
  options: readonly AskedOption[];
  multiSelect: boolean;
};

/** For the index of each question, the indexes of its chosen options in the order of choosing. */
export type Choices = ReadonlyMap<number, readonly number[]>;

export function askUserQuestions(input: unknown): AskedQuestion[] {
  return listIn(input, 'questions').map((question) => ({
    question: textIn(question.question) ?? '',
    header: textIn(question.header) ?? '',
    options: listIn(question, 'options').map(({ label, description }) => ({
      label: textIn(label) ?? '',
      description: textIn(description),
    })),
    multiSelect: question.multiSelect === true,
  }));
}

export function chooseOption(choices: Choices, place: number, option: number, multiSelect: boolean): Choices {
  const chosen = choices.get(place) ?? [];
  if (!multiSelect) return new Map(choices).set(place, [option]);
  const others = chosen.filter((other) => other !== option);
  return new Map(choices).set(place, others.length < chosen.length ? others : [...chosen, option]);
}

/** A question without options needs no answer. */
export function allQuestionsAnswered(questions: readonly AskedQuestion[], choices: Choices): boolean {
  return questions.every(({ options }, place) => options.length === 0 || !!choices.get(place)?.length);
}

export function chosenLabels(questions: readonly AskedQuestion[], choices: Choices, place: number): string[] {
  return (choices.get(place) ?? []).flatMap((option) => questions[place]?.options[option]?.label || []);
}

/** The call's input as the agent gets it back. */
export function askUserAnswerInput(
  input: unknown,
  questions: readonly AskedQuestion[],
  choices: Choices,
): { questions: unknown; answers: Record<string, string | string[]> } {
  const answers = questions.flatMap(({ question, multiSelect }, place): [string, string | string[]][] => {
    const labels = chosenLabels(questions, choices, place);
    const [label] = labels;
    return label === undefined ? [] : [[question, multiSelect ? labels : label]];
  });
  return { questions: asJsonObject(input).questions, answers: Object.fromEntries(answers) };
}

/** The answers that were given elsewhere, by the text of the question, as far as the call contains them. */
export function givenAnswers({
  input,
  result,
}: Pick<ToolCall, 'input' | 'result'>): ReadonlyMap<string, string> {
  const parsedResult = typeof result === 'string' ? parseJson(result) : result;
  const answers = {
    ...asJsonObject(asJsonObject(input).answers),
    ...asJsonObject(asJsonObject(parsedResult).answers),
  };
  return new Map(
    Object.entries(answers).flatMap(([question, answer]) => {
      const labels = [answer].flat().filter((label) => typeof label === 'string' && label);
      return labels.length > 0 ? [[question, labels.join(', ')]] : [];
    }),
  );
}

function listIn(value: unknown, field: string): Record<string, unknown>[] {
  const list = asJsonObject(value)[field];
  return Array.isArray(list) ? list.filter(isJsonObject) : [];
}
