/*
 * Looks up the native streaming server, with null for builds that lack it.
 */
import { requireOptionalNativeModule } from 'expo';
import type { FileStreamModule } from './fileStreamModule';

export type { FileStreamModule };

export function fileStreamModule(): FileStreamModule | null {
  return requireOptionalNativeModule<FileStreamModule>('FileStreamProxy');
}
