/** Keeps one road for the news that a machine can be asked again: `onMachineReturn`, and loaders that hear it by themselves. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const MAY_HEAR_THE_SOCKET = /^sync\/(engine|transcriptLoader)\/|^sync\/apiSocket\.ts$/;

test("only the engine hears the socket's connection", () => {
  const modules = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.tsx?$/.test(file) && !/\.(test|fixture)\.tsx?$/.test(file));
  const hearing = modules.filter((file) =>
    /\bon(Reconnected|StatusChange)\b/.test(readFileSync(join(__dirname, file), 'utf8')),
  );
  expect(hearing.filter((file) => !MAY_HEAR_THE_SOCKET.test(file))).toEqual([]);
  expect(hearing).toContain('sync/engine/machineReturnWatch.ts');
});
