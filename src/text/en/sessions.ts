import { modelV4En } from '../modelSettings/english';
import type { TextParams } from '../textTable';
import { plural } from './plural';

export const enSessions = {
  i18nSession: {
    migrationCleanup: ({ detail }: TextParams<'detail'>) =>
      `The target machine took over, but local session cleanup is unconfirmed. Do not repeat migration.${detail ? `\n${detail}` : ''}`,
    images: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'image', plural: 'images' })}`,
    decisionKind: ({ multiple }: { multiple: boolean }) =>
      `Decision · ${multiple ? 'Multiple choices' : 'Single choice'} / Free answer`,
  },
  modelV4: modelV4En,
};
