/*
 * Returns the last lines of a run's log file, or an error reply when that file doesn't exist.
 */
import { existsSync, readFileSync } from 'node:fs';
import { z } from 'zod';
import { runLogPath } from '../files/runLogs';
import { type MachineParts, type Operations, operation } from './operation';

export const runOperations = ({ folder }: MachineParts): Operations => ({
  'get-run-logs': operation(
    z.object({ runId: z.string().regex(/^[\w-]+$/), lines: z.number().default(100) }),
    ({ runId, lines }) => {
      // The pattern on runId admits letters, digits, underscores and hyphens, so the id can't
      // bring a dot or a slash into the path.
      const file = runLogPath(folder.root, runId);
      if (!existsSync(file)) return { success: false, error: `there is no run ${runId}` };
      // The end of a file that closes with a newline counts as an empty line: from "a", "b" and a
      // final newline, two lines give "b" and the newline.
      return { success: true, data: readFileSync(file, 'utf8').split('\n').slice(-lines).join('\n') };
    },
  ),
});
