import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    startFailed: ({ error }) => `L’app n’a pas démarré complètement : ${error}`,
    daemonFailedTitle: 'Le service local en arrière-plan n’a pas pu démarrer',
    daemonKindBinaryNotFound:
      'Le fichier programme du service est introuvable. Réinstaller l’app résout généralement ce problème.',
    daemonKindSpawnFailed:
      'Le système d’exploitation a refusé de lancer le processus en arrière-plan. Vérifiez ses autorisations et votre antivirus.',
    daemonKindSocketTimeout: 'Le service a démarré, mais son canal IPC n’a pas répondu à temps.',
    daemonKindTimeout: 'La connexion au service local en arrière-plan prend plus de temps que prévu.',
    daemonLogPathLabel: ({ path }) => `Fichier journal : ${path}`,
    daemonRetryButton: 'Redémarrer le service local',
    daemonRetryingButton: 'Redémarrage…',
    proxyRefusedTitle: 'Échec de la connexion par le proxy du système',
    proxyRefusedHint: ({ server }) =>
      `Impossible de joindre ${server} par le proxy local. Votre app de proxy ou de VPN s’est peut-être fermée alors que le proxy du système est encore activé. Rouvrez-la, ou désactivez le proxy du système, puis réessayez.`,
    serverUnreachableTitle: ({ server }) => `Impossible de se connecter à ${server}`,
    serverTimeoutHint: ({ server }) =>
      `La connexion à ${server} a pris trop de temps. Vérifiez votre réseau ou votre proxy, ou changez de région de service.`,
    serverNetworkHint: ({ server }) =>
      `Aucune connexion réseau à ${server} n’a pu être établie. Vérifiez votre connexion Internet ou votre proxy, ou changez de région de service.`,
    checkNetworkHint: 'Vérifiez votre connexion Internet ou votre proxy.',
    targetServerLabel: ({ server }) => `Serveur visé : ${server}`,
    retryAction: 'Réessayer',
    switchToGlobal: `Passer à la région internationale (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Passer à la Chine continentale (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Détails techniques',
  },
  foreignDaemon: {
    title: "Le service en arrière-plan utilisé n'est pas celui de cette app",
    body: 'Un autre processus Norvo en arrière-plan (lancé en dehors de cette app) sert cette fenêtre : les plugins intégrés et les correctifs peuvent ne pas correspondre à cette version.',
    pid: 'Processus',
    exe: 'Chemin',
    version: 'Version',
    expectedExe: 'Chemin attendu',
    restart: 'Redémarrer comme service en arrière-plan de cette app',
    restarting: 'Redémarrage…',
    restartFailed: 'Impossible de redémarrer le service en arrière-plan',
    reasonExe: 'Fichier programme différent',
    reasonCommit: 'Build différent',
    reasonPlugins: 'Plugins intégrés manquants',
    restartNote:
      "Cela arrête ce processus. S'il a été lancé par votre propre launchd/systemd/script, celui-ci peut le relancer.",
  },
  updateBanner: {
    updateAvailable: 'Mise à jour disponible',
    pressToApply: 'Appuyez pour appliquer la mise à jour.',
    whatsNew: 'Nouveautés',
    seeLatest: 'Voir les dernières mises à jour et améliorations',
    nativeUpdateAvailable: 'Mise à jour de l’app disponible',
    tapToUpdateAppStore: 'Continuez vers l’App Store pour l’installer.',
    tapToUpdatePlayStore: 'Continuez vers le Play Store pour l’installer.',
    desktopUpdateAvailable: 'Mise à jour de l’app de bureau disponible',
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `La version ${version} est prête à être installée`
        : 'Une nouvelle version de bureau est prête à être installée',
    downloadingGeneric: 'Téléchargement de la mise à jour…',
    downloading: ({ progress }) => `Téléchargement... ${progress} %`,
    readyToRestart: 'Téléchargée. Redémarrez pour l’installer.',
    confirmUpdate: 'Installer',
    restartNow: 'Redémarrer',
    forceNativeTitle: 'Mise à jour requise',
    forceNativeBody: ({ version }) =>
      `Cette version n’est plus prise en charge. ${version ? `Installez la version ${version} ou ultérieure` : 'Mettez l’app à jour'} pour continuer.`,
    forceNativeAction: 'Mettre à jour',
    forceOtaTitle: 'Mise à jour importante prête',
    forceOtaBody: 'Une mise à jour importante a été téléchargée. Redémarrez pour l’appliquer et continuer.',
    forceOtaAction: 'Redémarrer',
    forceOtaDownloading: 'Téléchargement d’une mise à jour importante…',
    forceRetry: 'Réessayer',
    desktopInstallBlockedTitle: `Placez ${PRODUCT_NAME} dans Applications pour recevoir les mises à jour`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} est lancé depuis un emplacement où il ne peut pas se mettre à jour. Quittez ${PRODUCT_NAME}, faites-le glisser dans le dossier Applications et ouvrez-le à partir de là.`,
    desktopInstallDetails: 'Détails',
    desktopInstallReasonMountedVolume: 'Lancé depuis l’image disque montée (DMG)',
    desktopInstallReasonAppTranslocation:
      'Lancé depuis un emplacement temporaire attribué par macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'Lancé depuis un volume en lecture seule',
    desktopInstallReasonExternalVolume: 'Lancé depuis un disque externe',
    desktopInstallReasonNotWritable: `Le dossier qui contient ${PRODUCT_NAME} n’est pas accessible en écriture`,
    desktopRemoteUpgradeBlocked: `Mise à jour impossible d’ici. Sur cette machine, placez ${PRODUCT_NAME} dans le dossier Applications et rouvrez-le.`,
    desktopUpdateNotApplied: 'La mise à jour n’a pas été appliquée',
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `Mise à jour tentée vers la version ${expected}, mais ${PRODUCT_NAME} a redémarré en version ${actual}.`,
    desktopUpdateNotAppliedReason: ({ reason }) => `Raison : ${reason}`,
    desktopUpdateRetry: 'Réessayer',
  },
  changelog: {
    version: ({ version }) => `Version ${version}`,
    noEntriesAvailable: 'Aucune note de version pour l’instant',
  },
  commandPalette: {
    placeholder: 'Saisissez une commande ou une recherche...',
    newSession: 'Nouvelle session',
    newSessionHint: 'Démarrer une nouvelle conversation',
    sessions: 'Sessions',
    allSessions: 'Voir toutes les sessions',
    allSessionsHint: 'Parcourir l’historique de vos conversations',
    settingsHint: 'Configurer vos préférences',
    navigation: 'Navigation',
    accountHint: 'Gérer votre compte',
    connectDevice: 'Connecter un appareil',
    connectDeviceHint: 'Connecter un nouvel appareil via le web',
    switchSession: 'Passer à la session',
    recentSessions: 'Sessions récentes',
    signOutHint: 'Vous déconnecter de votre compte',
    system: 'Système',
    developerMenu: 'Menu développeur',
    developerHint: 'Accéder aux outils de développement',
    developer: 'Développeur',
    sessionName: ({ id }) => `Session ${id}`,
    general: 'Général',
    results: 'Résultats',
  },
  shortcuts: {
    screenTitle: 'Raccourcis clavier',
    entrySubtitle: 'Voir et personnaliser les raccourcis clavier',
    footer:
      'Certains raccourcis peuvent être activés ou désactivés. ⌘ s’affiche comme Ctrl sous Windows et Linux.',
    unavailableTitle: 'Aucun raccourci clavier sur cet appareil',
    unavailableFooter: 'Les raccourcis clavier sont disponibles dans l’app web et l’app de bureau.',
    categories: { composer: 'Zone de saisie', session: 'Session', navigation: 'Navigation' },
    items: {
      enterToSend: {
        title: 'Envoyer le message',
        description:
          'Appuyez sur Entrée pour envoyer. Si cette option est désactivée, Entrée insère un saut de ligne et ⌘+Entrée envoie.',
      },
      steerSend: {
        title: 'Orienter vers le tour en cours',
        description:
          'Orientez d’abord le contenu de la zone de saisie. Si elle est vide, orientez les messages en file d’attente dans l’ordre FIFO.',
      },
      cyclePermissionMode: {
        title: 'Changer de mode d’autorisation',
        description:
          'Passer d’un mode d’autorisation à l’autre (par défaut, plan, accepter les modifications, …) sans quitter la zone de saisie.',
      },
      abortTurn: { title: 'Arrêter l’agent', description: 'Interrompre le tour en cours.' },
      commandPalette: {
        title: 'Palette de commandes',
        description: 'Ouvrir la palette de commandes rapides.',
      },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `Compte : ${name}` },
  review: {
    enjoyingApp: 'L’app vous plaît ?',
    feedbackPrompt: 'Nous aimerions connaître votre avis.',
    yesILoveIt: 'Oui, beaucoup',
    notReally: 'Pas vraiment',
  },
  demo: {
    banner: 'Mode démo. Connectez-vous pour accéder à toutes les fonctions.',
    subtitle: 'Une démo de votre agent IA',
    emptyDescription: 'Envoyez un message pour voir comment fonctionne Norvo.',
    inputPlaceholder: 'Posez-moi une question...',
    modeLabel: 'Démo',
  },
};
