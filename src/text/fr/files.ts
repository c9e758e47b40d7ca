import { files as english } from '../en/files';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'Rechercher des fichiers...',
    detachedHead: 'HEAD détachée',
    summary: ({ staged, unstaged }) => `Indexés : ${staged} • Non indexés : ${unstaged}`,
    notRepo: 'Ce n’est pas un dépôt git',
    notUnderGit: 'Ce répertoire n’est pas suivi par git',
    searching: 'Recherche de fichiers...',
    noFilesFound: 'Aucun fichier trouvé',
    noFilesInProject: 'Aucun fichier dans le projet',
    tryDifferentTerm: 'Essayez un autre terme de recherche',
    searchResults: ({ count }) => `Résultats de la recherche (${count})`,
    projectRoot: 'Racine du projet',
    stagedChanges: ({ count }) => `Modifications indexées (${count})`,
    unstagedChanges: ({ count }) => `Modifications non indexées (${count})`,
    loadingFile: ({ fileName }) => `Chargement de ${fileName}...`,
    binaryFile: 'Fichier binaire',
    cannotDisplayBinary: 'Impossible d’afficher le contenu d’un fichier binaire',
    previousFile: 'Précédent',
    nextFile: 'Suivant',
    pagerPosition: ({ index, count }) => `${index} sur ${count}`,
    tapImageToZoom: 'Appuyez pour zoomer',
    diff: 'Diff',
    file: 'Fichier',
    fileEmpty: 'Le fichier est vide',
    folderEmpty: 'Le dossier est vide',
    fileKeepsChanging:
      'Ce fichier est modifié en permanence et ne peut pas être lu en entier. Réessayez dans un instant.',
    noChanges: 'Aucune modification à afficher',
    fileTooLargeInline:
      'Ce fichier est trop volumineux pour passer par la connexion du chat. Mettez à jour l’app de bureau pour le lire en continu.',
    fileStreamRequiresUpdate:
      'Cette machine ne peut plus envoyer de fichiers par la connexion du chat. Mettez à jour l’app de bureau pour les lire en continu.',
    fileStreamMediaUnsupported:
      'La vidéo et l’audio ne se lisent en continu que dans l’app mobile. Ouvrez-les dans celle-ci, ou téléchargez-les sur un ordinateur.',
    openInDefaultApp: 'Ouvrir dans l’app par défaut',
    openExternallyHint:
      'Norvo ne peut pas afficher ce fichier ici. Ouvrez-le avec son app par défaut ou affichez-le dans son dossier.',
    streamPreparing: 'Préparation de la lecture…',
    streamCached: 'Lecture depuis le cache local',
    streamCacheLoaded: 'Chargé depuis le cache local',
    preview: 'Aperçu',
    source: 'Source',
    markdownSourceFallback:
      'Ce document est trop volumineux pour un aperçu mis en forme. Son texte source est affiché.',
    emptyFile: 'Fichier vide',
    streamCachedUnverified: 'Cache local affiché (non vérifié auprès du serveur)',
    streamDownloading: ({ percent }) => `Téléchargement ${percent} %`,
    streamUnavailable:
      'La lecture en continu est indisponible pour le moment. La connexion du chat n’est pas affectée ; réessayez plus tard.',
    previewEndsAt: ({ place }) =>
      `L’aperçu s’arrête à ${place}. Ouvrez le fichier lui-même pour voir la suite.`,
    fileTooLargeToPreview:
      'Ce fichier est trop volumineux pour un aperçu. Utilisez « Télécharger » pour l’ouvrir.',
    fileTooLargeToDownload: ({ limitMb }) =>
      `Ce fichier dépasse ${limitMb} Mo : il ne peut pas être téléchargé ici. Ouvrez-le sur son ordinateur.`,
    fileTooLargeForMobile: ({ limitMb }) =>
      `Ce fichier dépasse ${limitMb} Mo : il ne peut être ni affiché ni téléchargé sur mobile. Ouvrez-le sur votre ordinateur.`,
    saveToPhotos: 'Enregistrer dans Photos',
    saveToFiles: 'Enregistrer / Partager…',
    savedToPhotos: 'Enregistré dans Photos',
    shareFile: 'Partager…',
    videoPlaybackFailed: 'Impossible de lire cette vidéo.',
    videoRetry: 'Réessayer',
    videoPlaybackFailedHint: 'Téléchargez-la pour la lire depuis ce téléphone.',
  },
  storage: {
    // The banner over the desktop speaks English in every language.
    desktopClaimDriving: english.storage.desktopClaimDriving,
    desktopClaimDrivingApp: english.storage.desktopClaimDrivingApp,
    desktopClaimStop: english.storage.desktopClaimStop,
    desktopClaimStopped: english.storage.desktopClaimStopped,
    diskPressureTitleNotice: 'L’espace disque commence à manquer',
    diskPressureTitleUrgent: 'Espace disque faible',
    diskPressureTitleCritical: 'Espace disque presque épuisé',
    diskPressureBody: ({ free, disk }) =>
      `Il ne reste que ${free} sur ${disk}. Nettoyez maintenant pour éviter l’échec des agents, des builds et des mises à jour.`,
    diskPressureVolumes: 'Volumes vérifiés',
    diskPressureAskAi: 'Demander à l’IA de nettoyer',
    diskPressureOpenStorage: 'Paramètres de stockage',
    diskPressureDismiss: 'Plus tard',
    diskPressureRequestSent: 'Demande de nettoyage envoyée à Wobba',
    diskPressureRequestFailed: 'Impossible d’envoyer la demande de nettoyage',
    diskPressureRequestNotTaken: 'L’ordinateur n’a pas accepté le message. Réessayez dans un instant.',
    diskPressureSimulated: 'Simulation (dév.)',
    diskSoftBlockTitle: 'Espace disque presque épuisé',
    diskSoftBlockBody: ({ free, disk }) =>
      `Il ne reste que ${free} sur ${disk}. Une nouvelle tâche peut échouer lors de l’écriture de fichiers. Nettoyer d’abord ?`,
    diskSoftBlockCleanFirst: 'Nettoyer d’abord',
    diskSoftBlockContinue: 'Continuer quand même',
    screenTitle: 'Stockage',
    readError: 'Impossible de lire l’espace utilisé. Réessayez.',
    cleanupTitle: 'Nettoyer les données régénérables',
    cleanupPrompt: ({ size }) =>
      `Environ ${size} de journaux des exécutions en arrière-plan et de journaux de diagnostic des plugins seront supprimés. Les sessions, la mémoire, les bases de données, les identifiants, les plugins installés et leur configuration, les espaces de travail et vos fichiers ne sont jamais supprimés.`,
    cleanupAction: 'Nettoyer sans risque',
    cleanupComplete: 'Nettoyage terminé',
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `${deleted} supprimés ; augmentation observée de l’espace libre : ${observed} ; ${failures} ${plural({ count: failures, singular: 'élément en échec', plural: 'éléments en échec' })}. Espace libre : ${free}.`,
    cleanupError: 'Échec du nettoyage',
    runtimeBudget: 'Budget disque d’exécution',
    freeSpace: 'Espace libre',
    managedData: 'Données régénérables gérées',
    plannedCleanup: 'Nettoyage prévu',
    totalBudget: 'Budget total du cache',
    lowDisk:
      'L’espace disque est faible. Norvo ne supprime automatiquement que les journaux régénérables qu’il gère et qui peuvent l’être.',
    categories: 'Catégories',
    categoryRuns: 'Journaux des exécutions en arrière-plan',
    categoryRunsDescription:
      'Sorties d’outils conservées pour les exécutions en arrière-plan en cours ou récemment terminées. Les sorties actives ou non lues restent protégées.',
    categoryPluginLogs: 'Journaux de diagnostic des plugins',
    categoryPluginLogsDescription:
      'Sorties de plugins régénérables, capturées par l’hôte et conservées sept jours au plus.',
    categoryOther: 'Autres journaux gérés',
    categoryOtherDescription: 'Données de diagnostic régénérables gérées par Norvo.',
    protectedCategory: ({ name }) => `${name} (protégé)`,
    categorySize: ({ total, cleanable }) => `${total} (${cleanable} nettoyables)`,
    warningSummary: ({ count }) =>
      `${count} ${plural({ count, singular: 'élément de stockage n’a pas pu être inspecté sans risque et a été exclu', plural: 'éléments de stockage n’ont pas pu être inspectés sans risque et ont été exclus' })} du nettoyage.`,
    protected: 'protégé',
    cleanable: 'nettoyable',
    processing: 'Traitement…',
    previewThenClean: 'Voir l’aperçu et nettoyer sans risque',
    legacyTitle: 'Données héritées migrées',
    legacyDescription:
      'Anciennes copies laissées par une migration terminée. Chaque élément n’est supprimé qu’après que Norvo a vérifié de nouveau que le registre de session actuel contient déjà son historique.',
    legacyNone: 'Aucune donnée ne reste d’une migration. Il n’y a rien à récupérer.',
    legacyTotal: 'Données héritées sur le disque',
    legacyReclaimable: 'Redondance vérifiée',
    legacyProtected: ({ count }) =>
      `${count} ${plural({ count, singular: 'élément conservé : son historique', plural: 'éléments conservés : leur historique' })} n’a été trouvé nulle part ailleurs.`,
    categoryLegacyTranscripts: 'Transcriptions antérieures au registre',
    categoryLegacyTranscriptsDescription:
      'Transcriptions JSONL par session, antérieures au registre de session. Seules sont récupérées celles des sessions dont le registre contient au moins autant d’historique.',
    categoryLegacyRuntimeStore: 'Ancienne base de données des sessions',
    categoryLegacyRuntimeStoreDescription:
      'L’ancienne base sessions.db du runtime. Elle n’est récupérée que si chacune de ses lignes figure dans la base de données principale.',
    legacyAction: 'Récupérer les données vérifiées',
    legacyConfirmTitle: 'Supprimer les données héritées migrées',
    legacyConfirmPrompt: ({ size }) =>
      `Environ ${size} d’anciennes copies seront supprimés. Ces données ne sont pas régénérables : seuls sont retirés les éléments dont l’historique a été vérifié de nouveau dans la base actuelle ; tout ce qui n’est pas prouvé est conservé.`,
    legacyComplete: 'Récupération terminée',
    legacyResult: ({ deleted, observed, failures }) =>
      `${deleted} supprimés ; augmentation observée de l’espace libre : ${observed} ; ${failures} ${plural({ count: failures, singular: 'élément conservé ou en échec', plural: 'éléments conservés ou en échec' })}.`,
    legacyError: 'Échec de la récupération',
    deviceSectionTitle: 'Cet appareil',
    machineSectionTitle: ({ name }) => `Ordinateur : ${name}`,
    deviceScanning: 'Analyse de cet appareil…',
    deviceCacheTotal: 'Cache',
    deviceCacheHint:
      'Vider le cache n’a aucune conséquence : les images et les fichiers sont téléchargés de nouveau au besoin.',
    deviceBucketSessionFiles: 'Fichiers de session',
    deviceBucketImages: 'Images',
    deviceBucketTemp: 'Fichiers temporaires',
    deviceBucketOther: 'Autres (gérés par le système)',
    deviceClearAction: 'Vider le cache',
    deviceClearConfirmTitle: 'Vider le cache ?',
    deviceClearConfirmPrompt: ({ size }) =>
      `Environ ${size} d’images, de fichiers de session et de fichiers temporaires en cache seront supprimés de cet appareil. Vos sessions, vos paramètres et votre connexion sont conservés.`,
    deviceClearResult: ({ freed }) => `${freed} libérés.`,
    noComputer:
      'Aucun ordinateur n’est encore connecté. Le stockage d’un ordinateur s’affiche ici dès que Norvo y est lancé.',
    deviceClearConfirmAction: 'Vider',
    deviceClearError: 'Impossible de vider le cache',
  },
  directoryPicker: {
    title: 'Sélectionner le répertoire de travail',
    loadFailed: 'Échec du chargement du répertoire',
    currentDirectory: 'Répertoire actuel',
    newSubdirectory: 'Nouveau sous-répertoire',
    namePlaceholder: 'ex. mon-projet',
    browse: 'Parcourir les répertoires',
    parentDirectory: 'Répertoire parent',
    noSubdirectories: 'Ce répertoire n’a aucun sous-répertoire',
    useCurrent: 'Utiliser le répertoire actuel',
  },
};
