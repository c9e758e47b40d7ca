/** The Traditional Chinese texts. Today those of the model settings; all others show in English. */
import { modelV4ZhHant } from '../modelSettings/traditionalChinese';

export const zhHant = { modelV4: modelV4ZhHant };
