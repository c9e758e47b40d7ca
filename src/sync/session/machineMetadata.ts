/** What a machine's daemon tells about its computer. */
import { z } from 'zod';

export const MachineMetadataSchema = z.object({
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
