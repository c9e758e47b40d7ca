import type { richContent as english } from '../en/richContent';
import type { Translation } from '../textTable';

export const richContent: Translation<typeof english> = {
  inlineUi: {
    widgetLabel: 'Widget interactif',
    generating: 'Génération…',
    unfinished: 'Arrêté avant la fin',
    tapToRun: 'Appuyez pour lancer',
    rerun: 'Relancer',
    scriptError: ({ message }) => `Erreur de script : ${message}`,
    confirmTitle: 'Envoyer ceci à l’agent ?',
    confirmSend: 'Envoyer',
    confirmCancel: 'Annuler',
    openAddress: 'Ouvrir cette adresse ?',
    loadImage: ({ host }) => `Charger l’image depuis ${host}`,
    copyAsPrompt: 'Copier comme prompt',
    copied: 'Copié — collez-le dans la conversation',
    copyFailed: 'Échec de la copie',
    noMachineCalls: 'Seul ce que votre agent affiche dans une conversation peut utiliser votre ordinateur.',
    noOriginSession:
      'Ce fichier n’a pas de conversation d’origine ici : les résultats peuvent seulement être copiés.',
    leftPage: 'La page a tenté d’ouvrir une autre adresse et a donc été fermée.',
    stoppedPage: 'La page surchargeait l’app et a donc été arrêtée.',
    pageTookKeyboard: 'La page ne cessait de s’emparer du clavier et a donc été arrêtée.',
    rejected: {
      'no-gesture': 'Ignoré : la page a tenté d’envoyer sans clic ni touche.',
      'rate-limited': 'Ignoré : envois trop rapides (une fois par seconde au plus).',
      'budget-exhausted': 'Ce widget a atteint sa limite d’envois.',
      'invalid-payload': 'Ignoré : données invalides ou trop volumineuses.',
    },
    submittedTitle: 'Envoyé',
    submittedFromWidget: 'Depuis un widget d’une réponse précédente',
    submittedFromFile: ({ path }) => `Depuis ${path}`,
  },
  machineCall: {
    title: 'Exécuter ceci sur votre ordinateur ?',
    fromOutside: 'Un lien extérieur à l’app le demande.',
    computer: 'Ordinateur',
    action: 'Action',
    againForTool:
      'Si vous ne souhaitez plus de question, cette conversation pourra utiliser l’outil avec n’importe quelles valeurs jusqu’à la fermeture de l’app.',
    againForCall:
      'Si vous ne souhaitez plus de question, cela vaut pour ces valeurs exactes, jusqu’à la fermeture de l’app.',
  },
  markdown: {
    codeCopied: 'Code copié dans le presse-papiers',
    copyFailed: 'Échec de la copie du code',
    mermaidRenderFailed: 'Impossible de dessiner le diagramme mermaid',
  },
  images: {
    expired: 'Image expirée',
    zoomHint: 'Faites défiler pour zoomer · double-cliquez pour 3×',
  },
};
