/** What a machine's daemon reports about its computer. */
import { z } from 'zod';

/** Fields that only newer machines know stay in the record, since a rename writes the whole of it. */
export const MachineMetadataSchema = z.looseObject({
  host: z.string(),
  platform: z.string(),
  pelluCliVersion: z.string(),
  pelluHomeDir: z.string(),
  homeDir: z.string(),
  username: z.string().optional(),
  arch: z.string().optional(),
  /** The name that the user gave the machine. */
  displayName: z.string().optional(),
  daemonLastKnownStatus: z.enum(['running', 'shutting-down']).optional(),
  daemonLastKnownPid: z.number().optional(),
  shutdownRequestedAt: z.number().optional(),
  shutdownSource: z.enum(['pellu-app', 'pellu-cli', 'os-signal', 'unknown']).optional(),
});

export type MachineMetadata = z.infer<typeof MachineMetadataSchema>;
