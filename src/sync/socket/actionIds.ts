/** Every attempt of a call carries an id, by which the client's record of it is matched with the machine's. */
import { isJsonObject } from '@/utils/json';

export const ACTION_ID_META_KEY = 'x-norvo-action-id';

const RANDOM_RANGE = 2 ** 32 - 1;

let minted = 0;

export function mintActionId(prefix = 'act'): string {
  minted = (minted + 1) >>> 0;
  const random = Math.floor(Math.random() * RANDOM_RANGE);
  return [prefix, Date.now().toString(36), minted.toString(36), random.toString(36).padStart(6, '0')].join(
    '_',
  );
}

/** Parameters that carry an id already keep it. Only a record can carry one. */
export function attachActionIdToParams<Params>(
  params: Params,
  actionId?: string,
): { actionId: string; paramsWithActionId: Params } {
  if (!isJsonObject(params)) return { actionId: actionId ?? mintActionId(), paramsWithActionId: params };
  const value = params[ACTION_ID_META_KEY];
  const existing = typeof value === 'string' ? value.trim() : '';
  const id = actionId ?? (existing || mintActionId());
  return {
    actionId: id,
    paramsWithActionId: id === existing ? params : { ...params, [ACTION_ID_META_KEY]: id },
  };
}
