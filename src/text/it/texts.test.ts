import { expect, test } from 'vitest';
import { en } from '../en';
import { it } from '.';

test.each([
  [it.chatList.stepsDone({ count: 1 }), '1 passo completato'],
  [it.chatList.stepsDone({ count: 0 }), '0 passi completati'],
  [it.chatList.stepsDone({ count: '1' }), '1 passi completati'],
  [it.chatList.executedSteps({ count: 1 }), 'Eseguito 1 passo'],
  [it.i18nSession.availableCount({ count: 1 }), '1 disponibile'],
  [it.settingsArchivedThreads.deleteGroupFailed({ count: 1 }), '1 conversazione non è stata eliminata.'],
  [
    it.settingsScheduledTasks.scheduleRecurring({ interval: '2 giorni', anchor: '' }),
    'Ricorrente: ogni 2 giorni',
  ],
  [
    it.updateBanner.forceNativeBody({ version: '' }),
    'Questa versione non è più supportata. Aggiorna per continuare.',
  ],
  [it.site.failedWithExitCode({ code: 0 }), 'Non riuscito (codice di uscita 0)'],
  [it.skills.marketMenuAdd({ name: it.skills.marketNameSkill }), 'Aggiungi marketplace delle skill'],
  [
    it.settingsSweep.editingAppearance({ appearance: it.settingsUi.dark, switchable: false }),
    "Modifica dell'aspetto scuro.",
  ],
  [
    it.i18nFinal.computerShared({ detail: it.i18nFinal.sharedWobbaHint }),
    'Condiviso su questo computer; anche altri Wobba usano questa impostazione.',
  ],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});

test('the MCP servers stay in English, but for the choice of a device', () => {
  expect(it.mcp).toEqual({ ...en.mcp, selectDevice: 'Seleziona dispositivo' });
});
