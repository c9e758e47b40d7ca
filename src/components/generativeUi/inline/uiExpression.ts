/**
 * The expression language of agent-made interface: numbers, quoted texts, names in the scope and their members,
 * arithmetic, comparisons, conditions and a few functions. Expressions can access nothing else in the app.
 */
import { RecentMap } from '@/utils/RecentMap';
import { asText, displayNumber, finiteNumber, NO_NUMBER } from './uiValues';

export type UiScope = Readonly<Record<string, unknown>>;

const EXPRESSION_MAX_CHARS = 2000;
const EXPRESSION_MAX_DEPTH = 50;

/**
 * The number of list items and characters that one evaluation may produce. It stops a text that is joined to itself
 * repeatedly.
 */
const MAX_WORK = 50_000;

/**
 * Returns the value of an expression, or the fallback when it is invalid, can't be computed, or uses an unknown name.
 */
export function safeEvaluate(expression: string, scope: UiScope, fallback: unknown): unknown {
  const result = new Evaluation(scope).run(expression);
  return result ? result.value : fallback;
}

/** A text of exactly one braced expression returns its value unchanged, such as a list. Other texts are templates. */
export function resolve(value: unknown, scope: UiScope): unknown {
  if (typeof value !== 'string' || !value.includes('{')) return value;
  const [whole, source = ''] = BRACED.exec(value) ?? [];
  if (whole !== value.trim()) return resolveText(value, scope);
  return safeEvaluate(source, scope, value);
}

/** Replaces each braced expression with its value. Anything else in braces stays unchanged. */
export function resolveText(value: unknown, scope: UiScope): string {
  if (typeof value !== 'string') return asText(value);
  if (!value.includes('{')) return value;
  const evaluation = new Evaluation(scope);
  return value.replace(EACH_BRACED, (written, source: string) => {
    const result = evaluation.run(source);
    return (result && evaluation.written(result.value)) ?? written;
  });
}

/** The names that an expression looks up in its scope. */
export function namesInExpression(source: string): Iterable<string> {
  return compiled(source)?.names ?? [];
}

export function namesInTemplate(text: string): string[] {
  if (!text.includes('{')) return [];
  return [...text.matchAll(EACH_BRACED)].flatMap(([, source = '']) => [...namesInExpression(source)]);
}

/** Adds names to the scope, which override its own. "__proto__" is an ordinary name here. */
export function extendScope(scope: UiScope, names: UiScope): UiScope {
  return Object.fromEntries([...Object.entries(scope), ...Object.entries(names)]);
}

/**
 * A brace within quotes doesn't end the expression. A backslash outside quotes ends the search: otherwise every "{"
 * after an escaped quote would search to the end of the text.
 */
const BRACED = new RegExp(
  String.raw`\{((?:[^{}'"\\]|'(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*"){1,${EXPRESSION_MAX_CHARS}})\}`,
);
const EACH_BRACED = new RegExp(BRACED, 'g');

type Compute = (evaluation: Evaluation) => unknown;
type Compiled = { compute: Compute; names: ReadonlySet<string> };

/** The evaluation of one text, whose expressions share the limit for the work. */
class Evaluation {
  private workLeft = MAX_WORK;

  constructor(readonly scope: UiScope) {}

  run(source: string): { value: unknown } | null {
    const expression = this.workLeft < 0 ? null : compiled(source);
    if (!expression) return null;
    try {
      return { value: expression.compute(this) };
    } catch {
      return null;
    }
  }

  /** Returns null once the text is longer than a person would read. */
  written(value: unknown): string | null {
    const text = asText(value);
    this.workLeft -= text.length + 1;
    return this.workLeft < 0 ? null : text;
  }

  text(value: unknown): string {
    const text = this.written(value);
    if (text === null) throw new Error('Too much text');
    return text;
  }

  name(name: string): unknown {
    if (!Object.hasOwn(this.scope, name)) throw new Error(`Unknown name: ${name}`);
    return this.scope[name];
  }
}

const known = new RecentMap<string, Compiled | null>(2000);

function compiled(source: string): Compiled | null {
  if (source.length > EXPRESSION_MAX_CHARS) return null;
  let expression = known.get(source);
  if (expression === undefined) {
    expression = compile(source);
    known.set(source, expression);
  }
  return expression;
}

function compile(source: string): Compiled | null {
  try {
    const parser = new Parser(tokensOf(source));
    return { compute: parser.whole(), names: parser.names };
  } catch {
    return null;
  }
}

type Token = { kind: 'number' | 'text' | 'name' | 'sign'; text: string };

/** Numbers have no leading zeros and no letters after them, so that "7d" and "2024-05-01" stay plain texts. */
const TOKEN = new RegExp(
  [
    String.raw`\s*(?:((?:(?:0|[1-9]\d*)(?:\.\d+)?|\.\d+)(?:e[-+]?\d+)?(?![\w$.]))`,
    String.raw`('(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*")`,
    String.raw`([A-Za-z_$\u0080-\uffff][\w$\u0080-\uffff]*)`,
    String.raw`([=!]==?|[<>]=?|&&|\|\||[-+*/%!?:().,[\]]))\s*`,
  ].join('|'),
  'gy',
);

function tokensOf(source: string): Token[] {
  const tokens: Token[] = [];
  let end = 0;
  for (const [whole, number, text, name, sign = ''] of source.matchAll(TOKEN)) {
    end += whole.length;
    if (number !== undefined) tokens.push({ kind: 'number', text: number });
    else if (text !== undefined) tokens.push({ kind: 'text', text: unquoted(text) });
    else if (name !== undefined) tokens.push({ kind: 'name', text: name });
    else tokens.push({ kind: 'sign', text: sign });
  }
  if (end < source.length) throw new Error(`Unexpected character at ${end}`);
  return tokens;
}

function unquoted(text: string): string {
  return text.slice(1, -1).replace(/\\(.)/g, (_, char: string) => (char === 'n' ? '\n' : char));
}

const CONSTANTS: ReadonlyMap<string, unknown> = new Map<string, unknown>([
  ['true', true],
  ['false', false],
  ['null', null],
]);

/** Parses an expression by operator precedence, and collects the names that it looks up. */
class Parser {
  readonly names = new Set<string>();
  private at = 0;
  private depth = 0;

  constructor(private readonly tokens: readonly Token[]) {}

  whole(): Compute {
    const compute = this.condition();
    if (this.at < this.tokens.length) throw new Error('Unexpected rest');
    return compute;
  }

  private condition(): Compute {
    if (++this.depth > EXPRESSION_MAX_DEPTH) throw new Error('Nested too deep');
    const test = this.operation(0);
    let compute = test;
    if (this.takes('?')) {
      const yes = this.condition();
      this.expect(':');
      const no = this.condition();
      compute = (evaluation) => (test(evaluation) ? yes(evaluation) : no(evaluation));
    }
    this.depth -= 1;
    return compute;
  }

  /** Parses operators with a higher precedence than `strength`, from left to right. */
  private operation(strength: number): Compute {
    let left = this.signed();
    for (;;) {
      const operator = this.sign && OPERATORS.get(this.sign);
      if (!operator || operator.strength <= strength) return left;
      this.at += 1;
      left = operator.join(left, this.operation(operator.strength));
    }
  }

  private signed(): Compute {
    const signs: string[] = [];
    while (this.sign === '-' || this.sign === '!') {
      signs.push(this.sign);
      this.at += 1;
    }
    return signs.reduceRight<Compute>(
      (value, sign) =>
        sign === '!' ? (evaluation) => !value(evaluation) : (evaluation) => -number(value(evaluation)),
      this.value(),
    );
  }

  private value(): Compute {
    let value = this.plainValue();
    for (;;) {
      if (this.takes('.')) {
        const name = this.take('name');
        value = member(value, () => name);
      } else if (this.takes('[')) {
        value = member(value, this.condition());
        this.expect(']');
      } else return value;
    }
  }

  private plainValue(): Compute {
    if (this.takes('(')) {
      const value = this.condition();
      this.expect(')');
      return value;
    }
    const token = this.tokens[this.at++];
    switch (token?.kind) {
      case 'number': {
        const value = Number(token.text);
        return () => value;
      }
      case 'text':
        return () => token.text;
      case 'name':
        return this.takes('(') ? this.call(token.text) : this.named(token.text);
      default:
        throw new Error('A value is missing');
    }
  }

  private named(name: string): Compute {
    if (CONSTANTS.has(name)) return () => CONSTANTS.get(name);
    this.names.add(name);
    return (evaluation) => evaluation.name(name);
  }

  private call(name: string): Compute {
    const run = FUNCTIONS.get(name);
    if (!run) throw new Error(`Unknown function: ${name}`);
    const inputs: Compute[] = [];
    if (!this.takes(')')) {
      do inputs.push(this.condition());
      while (this.takes(','));
      this.expect(')');
    }
    return (evaluation) =>
      run(
        inputs.map((input) => input(evaluation)),
        evaluation,
      );
  }

  private get sign(): string | null {
    const token = this.tokens[this.at];
    return token?.kind === 'sign' ? token.text : null;
  }

  private takes(sign: string): boolean {
    if (this.sign !== sign) return false;
    this.at += 1;
    return true;
  }

  private expect(sign: string): void {
    if (!this.takes(sign)) throw new Error(`${sign} is missing`);
  }

  private take(kind: Token['kind']): string {
    const token = this.tokens[this.at++];
    if (token?.kind !== kind) throw new Error(`A ${kind} is missing`);
    return token.text;
  }
}

type Operator = { strength: number; join(left: Compute, right: Compute): Compute };

const eager = (
  strength: number,
  apply: (left: unknown, right: unknown, evaluation: Evaluation) => unknown,
): Operator => ({
  strength,
  join: (left, right) => (evaluation) => apply(left(evaluation), right(evaluation), evaluation),
});

const OPERATORS: ReadonlyMap<string, Operator> = new Map([
  ['||', { strength: 1, join: (left, right) => (evaluation) => left(evaluation) || right(evaluation) }],
  ['&&', { strength: 2, join: (left, right) => (evaluation) => left(evaluation) && right(evaluation) }],
  ...['==', '==='].map((sign): [string, Operator] => [sign, eager(3, isEqual)]),
  ...['!=', '!=='].map((sign): [string, Operator] => [sign, eager(3, (a, b) => !isEqual(a, b))]),
  ['<', eager(4, (a, b) => order(a, b) < 0)],
  ['<=', eager(4, (a, b) => order(a, b) <= 0)],
  ['>', eager(4, (a, b) => order(a, b) > 0)],
  ['>=', eager(4, (a, b) => order(a, b) >= 0)],
  ['+', eager(5, add)],
  ['-', eager(5, (a, b) => number(a) - number(b))],
  ['*', eager(6, (a, b) => number(a) * number(b))],
  ['/', eager(6, (a, b) => number(a) / number(b))],
  ['%', eager(6, (a, b) => number(a) % number(b))],
]);

type UiFunction = (inputs: readonly unknown[], evaluation: Evaluation) => unknown;

const FUNCTIONS: ReadonlyMap<string, UiFunction> = new Map<string, UiFunction>([
  ['fixed', ([value, digits]) => fixed(number(value), digits)],
  ['fmt', ([value]) => displayNumber(number(value))],
  [
    'join',
    ([list, separator = ', '], evaluation) =>
      Array.isArray(list)
        ? evaluation.text(list.map((item) => evaluation.text(item)).join(asText(separator)))
        : evaluation.text(list),
  ],
  ['round', ([value]) => Math.round(number(value))],
  ['floor', ([value]) => Math.floor(number(value))],
  ['ceil', ([value]) => Math.ceil(number(value))],
  ['abs', ([value]) => Math.abs(number(value))],
  ['min', (values) => Math.min(...values.map(number))],
  ['max', (values) => Math.max(...values.map(number))],
]);

function number(value: unknown): number {
  return typeof value === 'number' ? value : (finiteNumber(value) ?? Number.NaN);
}

function fixed(value: number, digits: unknown): string {
  if (!Number.isFinite(value)) return NO_NUMBER;
  const places = Math.min(20, Math.max(0, Math.trunc(finiteNumber(digits) ?? 0)));
  const text = value.toFixed(places);
  return Number(text) === 0 ? (0).toFixed(places) : text;
}

function add(left: unknown, right: unknown, evaluation: Evaluation): unknown {
  return joins(left, right) || joins(right, left)
    ? evaluation.text(asText(left) + asText(right))
    : number(left) + number(right);
}

function joins(value: unknown, other: unknown): boolean {
  // A cleared number field contains an empty text, which must not turn a sum into a text.
  if (value === '') return typeof other !== 'number';
  return typeof value === 'string' || (typeof value === 'object' && value !== null);
}

/** A number equals its text, since options and fields may contain either. */
function isEqual(left: unknown, right: unknown): boolean {
  if (left === right) return true;
  if (left === null || left === undefined) return right === null || right === undefined;
  if (typeof left === typeof right || right === null || right === undefined) return false;
  const value = finiteNumber(left);
  return value !== undefined && value === finiteNumber(right);
}

/** Negative, 0 or positive, like the result of a sort function. NaN when the values can't be compared. */
function order(left: unknown, right: unknown): number {
  const difference = number(left) - number(right);
  if (!Number.isNaN(difference) || typeof left !== 'string' || typeof right !== 'string') return difference;
  return left < right ? -1 : left > right ? 1 : 0;
}

function member(container: Compute, key: Compute): Compute {
  return (evaluation) => {
    const members: Record<string, unknown> = Object(container(evaluation));
    const name = asText(key(evaluation));
    return Object.hasOwn(members, name) ? members[name] : undefined;
  };
}
