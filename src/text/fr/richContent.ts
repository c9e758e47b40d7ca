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
    copyAsPrompt: 'Copier comme prompt',
    copied: 'Copié — collez-le dans la conversation',
    copyFailed: 'Échec de la copie',
    noOriginSession:
      'Ce fichier n’a pas de conversation d’origine ici : les résultats peuvent seulement être copiés.',
    leftPage: 'La page a tenté d’ouvrir une autre adresse et a donc été fermée.',
    stoppedPage: 'La page surchargeait l’app et a donc été arrêtée.',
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
