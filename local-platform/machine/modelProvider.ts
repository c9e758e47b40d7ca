/** Answers in place of every provider whose models are requested, so that no key ever leaves this computer. */
import { OperationError } from '../contract';

type Model = { id: string; name: string; groups?: string[] };
type Group = { id: string; auto: boolean; description: string; modelCount: number; ratio?: number };

const MODELS: Model[] = [
  { id: 'oak-large', name: 'Oak Large' },
  { id: 'oak-small', name: 'Oak Small' },
  { id: 'birch-thinking', name: 'Birch, thinking' },
  { id: 'willow-fast', name: 'Willow Fast' },
  { id: 'maple-pictures', name: 'Maple, sees pictures' },
];

const TREES = [
  'Alder',
  'Ash',
  'Beech',
  'Cedar',
  'Elm',
  'Hazel',
  'Larch',
  'Linden',
  'Pine',
  'Rowan',
  'Spruce',
  'Yew',
];
const SIZES = ['nano', 'mini', 'small', 'medium', 'large', 'huge'];

/** A gateway offers the same models through several groups of channels. */
const CHANNELS = [
  { id: 'default', description: 'Steady, at the list price', ratio: 1, sizes: SIZES },
  { id: 'thrifty', description: 'Cheaper, and slower in the evening', ratio: 0.4, sizes: SIZES.slice(0, 3) },
  { id: 'priority', description: 'Answers first', ratio: 2.5, sizes: SIZES.slice(3) },
];

/** The simulated providers refuse every key that contains this word, and accept all others. */
const WRONG_KEY = /wrong/i;

export function listModels({ apiKey, catalogDialect }: { apiKey: string; catalogDialect?: string }): {
  models: Model[];
  groups?: Group[];
} {
  if (WRONG_KEY.test(apiKey)) throw new OperationError('The provider does not accept this key.');
  if (catalogDialect !== 'new-api') return { models: MODELS };

  const models = TREES.flatMap((tree) =>
    SIZES.map((size) => ({
      id: `${tree.toLowerCase()}-${size}`,
      name: `${tree} ${size}`,
      groups: CHANNELS.filter(({ sizes }) => sizes.includes(size)).map(({ id }) => id),
    })),
  );
  const channels = CHANNELS.map(({ id, description, ratio, sizes }) => ({
    id,
    auto: false,
    description,
    ratio,
    modelCount: TREES.length * sizes.length,
  }));
  const automatic = {
    id: 'auto',
    auto: true,
    description: 'The cheapest that is free',
    modelCount: TREES.length,
  };
  return {
    models: models.map((model) =>
      model.id.endsWith('-small') ? { ...model, groups: [...model.groups, automatic.id] } : model,
    ),
    groups: [automatic, ...channels],
  };
}
