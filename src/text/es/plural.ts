import { plural } from '../en/plural';

/** A count with its noun: "1 hilo", "2 hilos". The singular belongs to exactly one. */
export const counted = (count: string | number, singular: string, several = `${singular}s`) =>
  `${count} ${plural({ count, singular, plural: several })}`;
