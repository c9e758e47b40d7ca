import { expect, test } from 'vitest';
import { fr } from '.';

const { browser, chatList, errors, settings, site, skills, wobbaHeader } = fr;

test.each([
  [chatList.filesCount({ count: 0 }), '0 fichiers'],
  [chatList.filesCount({ count: 1 }), '1 fichier'],
  [chatList.filesCount({ count: '1' }), '1 fichiers'],
  [chatList.stepsEarlier({ count: 1 }), '1 étape précédente'],
  [chatList.stepsEarlier({ count: 2 }), '2 étapes précédentes'],
  [wobbaHeader.threadsWorking({ count: 1 }), '1 fil en cours'],
  [errors.retryIn({ seconds: 1 }), 'Nouvelle tentative dans 1 seconde'],
  [settings.featureToggled({ feature: 'Option', enabled: false }), 'Option désactivée'],
  [site.failedWithExitCode({ code: 0 }), 'Échec (code de sortie 0)'],
  [site.failedWithExitCode({ code: null }), 'Échec'],
  [browser.tabsSuspended({ label: 'Docs', count: 1 }), 'Docs a été fermé pendant l’inactivité'],
  [browser.tabsSuspended({ label: 'Docs', count: 3 }), 'Docs a été fermé pendant l’inactivité (+2)'],
  [skills.marketMenuAdd({ name: skills.marketNamePlugin }), 'Ajouter place de marché des plugins'],
])('%s', (said, expected) => expect(said).toBe(expected));
