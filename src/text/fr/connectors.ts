import type { connectors as english } from '../en/connectors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';
import { s } from './plural';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = `Dès qu’il reçoit, il faut le rattacher, car un connecteur rattaché nulle part refuse ses messages ; mais c’est à moi de décider où. Si je l’ai déjà dit dans cette demande, faites-le. Sinon, demandez-le-moi une seule fois avec une carte de choix (outil \`decision\`, mode: choice) qui propose, dans cet ordre : 1) « Un nouveau Wobba rien que pour ce connecteur (recommandé) » → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\` ; 2) « Cette conversation » → \`norvo-host-cli inbox bind <sourceId>\` ; 3) « Une autre conversation » → demandez-moi laquelle, puis \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Ne choisissez jamais à ma place, et ne listez ni ne choisissez d’autres conversations de votre propre initiative.`;

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'Connecteurs',
    tabConnectors: 'Connecteurs',
    tabMounted: 'Rattachés',
    recommended: 'Recommandés',
    connectedHeader: ({ count }) => `Connectés · ${count}`,
    allAvailable: 'Tous les connecteurs',
    searchPlaceholder: 'Rechercher des connecteurs',
    noMatch: 'Aucun connecteur ne correspond',
    empty: 'Rien à connecter pour l’instant',
    categoryAll: 'Tous',
    catIphone: 'iPhone',
    catProductivity: 'Productivité',
    catCommunication: 'Messagerie',
    catData: 'Données',
    catDev: 'Développement',
    catLife: 'Vie quotidienne',
    catOther: 'Autres',
    abilityUse: 'Utilisable',
    abilityReceive: 'Reçoit des messages',
    stateAttention: 'À vérifier',
    statePaused: 'En pause',
    stateConnected: 'Connecté',
    stateAvailable: 'Non connecté',
    stateComingSoon: 'Bientôt disponible',
    stateUnavailable: 'Non disponible sur cet appareil',
    allowed: 'Autorisé',
    stateNotAllowed: 'Non autorisé',
    stateDenied: 'Refusé',
    openSettings: 'Ouvrir les réglages',
    unverified: 'Non vérifié',
    connect: 'Connecter',
    advanced: 'Paramètres avancés',
    directoryNote: 'Issu d’un annuaire public. Norvo ne l’a pas encore testé.',
    directoryConnectPrompt: 'Connecter avec un Wobba',
    extensionsHint:
      'Les plateformes de messagerie et les services MCP se trouvent désormais dans Connecteurs.',
    typeLabel: ({ platform }) => `Connecteur ${platform}`,
    iphoneFooter:
      'Vous pouvez retirer chaque autorisation à tout moment dans les réglages de votre téléphone. Un Wobba ne lit que sur votre demande, et demande avant d’écrire.',
    usableTitle: 'Ce qu’un Wobba peut faire :',
    usableFooter:
      'Les consultations sont immédiates. Tout ce qui ajoute ou modifie des données suit le mode d’autorisation de la conversation.',
    iphoneNeedsPhone:
      'Ouvrez Norvo sur votre iPhone pour gérer ce connecteur. Seul l’iPhone peut vous demander l’autorisation.',
    calendarName: 'Calendrier',
    calendarDesc: 'Voir et ajouter des événements',
    remindersName: 'Rappels',
    remindersDesc: 'Voir, ajouter et terminer des rappels',
    contactsName: 'Contacts',
    contactsDesc: 'Trouver des personnes',
    locationName: 'Position',
    locationDesc: 'Savoir où vous êtes quand vous le demandez',
    alarmsName: 'Alarmes',
    alarmsDesc: 'Créer, voir et annuler des alarmes et des minuteurs',
    homeName: 'Maison',
    homeDesc: 'Voir et commander vos lampes et vos prises',
    healthName: 'Apple Santé',
    healthDesc: 'Lire les pas et le sommeil dans Apple Santé, sans jamais y écrire',
    toolCalendarRead: 'Voir les événements',
    toolCalendarWrite: 'Ajouter un événement',
    toolRemindersRead: 'Voir les rappels',
    toolRemindersCreate: 'Ajouter un rappel',
    toolRemindersComplete: 'Terminer un rappel',
    toolContactsSearch: 'Rechercher dans les contacts',
    toolLocationCurrent: 'Obtenir votre position actuelle, uniquement quand l’app est ouverte',
    toolAlarmsList: 'Voir les alarmes et les minuteurs créés par Norvo',
    toolAlarmsSet: 'Créer une alarme ou un minuteur',
    toolAlarmsCancel: 'Annuler une alarme ou un minuteur',
    toolHomeList: 'Voir les accessoires de la maison et leur état',
    toolHomeSet:
      'Allumer ou éteindre lampes et prises et régler la luminosité, jamais les serrures ni les portes',
    toolHealthSteps: 'Lire les pas',
    toolHealthSleep: 'Lire le sommeil',
    healthAskedByAgent: 'L’agent a besoin de lire des données d’Apple Santé pour répondre à votre question.',
    healthSheetBody:
      'Norvo lit vos pas et votre sommeil uniquement pour répondre aux questions que vous posez à l’agent. Il n’écrit rien dans Apple Santé et n’envoie rien à des fins publicitaires.',
    healthSheetReads: 'Données lues : pas, sommeil',
    healthSheetDetail:
      'Les données ne vont qu’à l’agent de votre propre ordinateur. Nos serveurs ne les collectent pas. Elles ne sont lues que sur votre demande, jamais en arrière-plan.',
    healthSheetStatus: 'État',
    healthStateAsked: 'L’accès a été demandé. Vous le modifiez élément par élément sur votre iPhone.',
    healthManageHint:
      'Dans Réglages iOS > Confidentialité et sécurité > Santé > Norvo, vous pouvez activer ou désactiver les pas et le sommeil.',
    healthStateUnavailable: 'Apple Santé n’est pas disponible sur cet appareil.',
    healthStateNotAsked: 'Non autorisé',
    healthNotNow: 'Pas maintenant',
    healthAuthorize: 'Autoriser',
    healthManage: 'Gérer',
  },
  inbox: {
    headerSourcesTitle: 'Connecteurs rattachés',
    headerMountAction: 'Rattacher un connecteur…',
    headerSourcesEmpty: 'Aucun connecteur n’est rattaché à cette conversation',
    emptyTitle: 'Votre boîte de réception est vide',
    emptyDescription: 'Ajoutez des amis pour commencer à partager des conversations.',
    updates: 'Nouveautés',
    roomsTab: 'Conversations rattachées',
    sourceSessionLink: 'Rattaché à une conversation →',
    sourceUnbind: 'Détacher de cette conversation',
    sourceUnbindConfirmTitle: ({ name }) => `Détacher « ${name} » ?`,
    sourceUnbindConfirmBody:
      'Cette conversation ne recevra plus les messages de ce connecteur. Il reste à l’écoute, mais refuse les nouveaux messages tant qu’il n’est pas de nouveau rattaché à une conversation.',
    sourceUnbindAction: 'Détacher',
    mountPickerTitle: 'Rattacher un connecteur à cette conversation',
    mountPickerEmpty: 'Aucun connecteur à rattacher. Ajoutez-en d’abord un sur la page Connecteurs.',
    mountPickerUnmountedGroup: 'Prêts à être rattachés',
    mountPickerMountedElsewhereGroup: 'Rattachés ailleurs : en choisir un le déplace',
    mountPickerBoundHint: ({ session }) => `rattaché à « ${session} »`,
    mountConfirmTitle: ({ name }) => `Rattacher « ${name} » à cette conversation ?`,
    mountConfirmBody: 'Ses messages arriveront dans cette conversation et lanceront l’agent d’eux-mêmes.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `« ${name} » est actuellement rattaché à « ${session} ». Cette conversation ne recevra plus ses nouveaux messages.`,
    mountConfirmPermissionWarn:
      '\u26A0\uFE0F Cette conversation dispose d’autorisations étendues. Des messages extérieurs non fiables piloteront un agent capable d’exécuter des commandes. Pensez d’abord à restreindre les autorisations.',
    mountAction: 'Rattacher',
    mountFailed: 'Impossible de rattacher le connecteur',
    stillMounted: ({ name }) =>
      `Les messages de « ${name} » arrivent toujours dans cette conversation. Réessayez.`,
    mountDone: ({ name }) =>
      `« ${name} » est rattaché. Ses messages arrivent désormais dans cette conversation.`,
    seeAll: 'Tout afficher',
    sourcesTitle: 'Sources de messages',
    manageSources: 'Gérer les sources de messages',
    sourcesSubtitleSimple:
      'Chaque plugin de connecteur gère sa propre connexion. Les messages directs et les mentions du bot arrivent aussitôt dans la conversation à laquelle le connecteur est rattaché, et chaque groupe y dispose de son propre fil durable.',
    availableSources: 'Sources de messages',
    customSources: 'Autres sources connectées',
    subscriptionsEmpty: 'Aucun abonnement personnalisé pour l’instant',
    addSubscription: 'Ajouter un abonnement personnalisé',
    mountedEmpty: 'Aucun connecteur rattaché pour l’instant',
    mountedEmptyHint:
      'Un connecteur ne livre ses messages qu’à la conversation à laquelle il est rattaché. D’ici là, il refuse ce qui arrive. Rattachez-en un depuis la commande Connecteurs d’une conversation, ou laissez l’agent le faire pendant la configuration.',
    mountedSummary: ({ count, platforms }) => `${count} connecteur${s(count)} · ${platforms}`,
    mountedSummaryCount: ({ count }) => `${count} connecteur${s(count)}`,
    mountedExpand: 'Afficher',
    mountedCollapse: 'Masquer',
    unmountAllConfirmTitle: ({ source }) => `Détacher « ${source} » de cette conversation ?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `Détacher ${count} connecteur${s(count)} de « ${conversation} » ?`,
    unmountAllConfirmBody:
      'La conversation et son historique sont conservés. Les connecteurs restent à l’écoute, mais refusent les nouveaux messages tant qu’ils ne sont pas de nouveau rattachés.',
    unmountAllAction: 'Tout détacher',
    detailStatusTitle: 'État',
    detailReception: 'Réception',
    detailStopReceiving: 'Arrêter la réception',
    detailMountTitle: 'Conversation rattachée',
    detailMountFooter:
      'Les messages n’atteignent que la conversation à laquelle ce connecteur est rattaché. Sans elle, ils sont refusés.',
    detailMountedOn: 'Conversation',
    detailOpenConversation: 'Ouvrir',
    detailUnmountedHint: 'Non rattaché : ce qui arrive est refusé',
    detailGroupTitle: 'Messages de groupe',
    detailGroupReceive: 'Reçoit',
    detailPermissionTitle: 'Autorisations',
    detailPermissionMode: 'Mode d’autorisation',
    detailPermissionFooter:
      'Ce que l’agent peut faire de ces messages dépend du mode d’autorisation de la conversation. Modifiez-le là-bas.',
    detailManageTitle: 'Gérer',
    sourceActionResume: 'Reprendre la réception',
    sourceActionDiagnose: 'Demander à l’agent',
    sourceActionMount: 'Rattacher…',
    sourceActionConnect: 'Connecter',
    sourceActionOpen: 'Ouvrir la conversation',
    groupAllTitle: 'Tous les messages',
    groupAllOn: 'Activé',
    groupAllOff: '@ et messages directs',
    groupAllHint:
      'Avec « Tous les messages », un petit modèle lit d’abord chacun d’eux. Seul ce qui requiert votre attention réveille l’agent, les nouvelles utiles sont gardées comme contexte et les bavardages sont ignorés.',
    groupAllPromptTitle: 'Recevoir aussi les messages de groupe qui ne @mentionnent pas le bot ?',
    groupAllToday: ({ received, woken, noted }) =>
      `Aujourd’hui : ${received} reçus · ${woken} transmis à l’agent · ${noted} conservés`,
    groupAllNoModel:
      'Le modèle de décision n’est pas disponible : l’agent ne répond aux groupes que lorsqu’ils le mentionnent. Réglez-le dans Paramètres › Modèle de décision.',
    migrateVaultStillLocked:
      'Le coffre est toujours verrouillé. Vérifiez le mot de passe maître saisi dans le terminal, puis réessayez.',
    migrateNoCredential:
      'Le coffre ne contient aucun identifiant de bot pour cette source. Reconnectez-la, puis déplacez la conversation.',
    migrateWorkspaceMismatch:
      'Cette conversation travaille dans son propre dossier, mais seul l’espace de travail de la source est déplacé : son prompt de projet et sa mémoire privée resteraient sur place. Rattachez le connecteur à une conversation qui travaille dans l’espace de travail de la source, ou déplacez-y d’abord ces fichiers.',
    sourceStatusUnmountedShort: 'Non rattaché',
    sourceStatusListening: 'À l’écoute',
    sourceStatusReconnecting: 'Reconnexion',
    sourceStatusPaused: 'Arrêté',
    sourceStatusNotEnabled: 'Non activé',
    sourceStatusConnecting: 'Connexion',
    sourceStatusNotInstalled: 'Non installé',
    sourceStatusNotConnected: 'Non connecté',
    sourceStatusChecking: 'Vérification',
    sourceStatusAwaitingFirstMessage: 'À l’écoute, mais non rattaché : les messages sont refusés',
    sourceNextPollHint: ({ minutes }) =>
      minutes === 0 ? 'Relève les nouveautés maintenant' : `Prochaine relève dans environ ${minutes} min`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} message${s(count)} non remis, faute de rattachement · dernier ${time}`,
    sourceActionResumeShort: 'Reprendre',
    tabAvailable: 'Disponibles',
    tabConnected: 'Connectés',
    searchConnectors: 'Rechercher des connecteurs',
    searchNoMatch: 'Aucun connecteur ne correspond',
    connectedEmpty: 'Aucun connecteur pour l’instant. Connectez-en un sous « Disponibles ».',
    groupPlatforms: 'Plateformes',
    groupOtherSources: 'Autres sources',
    connectAction: 'Connecter',
    addCustomOption: 'Une autre source',
    addCustomOptionHint: 'Absente de la liste ? Un agent la configure avec vous',
    addSourceSimpleHint:
      'Une fois le connecteur actif, l’agent demande où le placer : un nouveau Wobba, cette conversation ou une autre. Vous pourrez le déplacer plus tard depuis la commande Connecteurs de n’importe quelle conversation.',
    addSourcePickerTitle: 'Choisir une plateforme de messagerie',
    addSourcePickerHint:
      'Choisissez une plateforme. L’agent montre ensuite les bots que son outil en ligne de commande gère déjà sur l’ordinateur, et vous choisissez lequel connecter.',
    addAccountOptionHint: ({ label }) => `Ajouter ${label}`,
    addConnectorAccountHint: ({ platform }) => `Connectez votre compte ${platform}`,
    addConnectorBotHint: ({ platform }) => `Choisissez ou créez un bot ${platform}`,
    disconnectConfirmTitle: 'Arrêter la réception ?',
    disconnectConfirmMessage: ({ name }) =>
      `Plus aucun message n’arrivera de « ${name} ». Le connecteur, sa conversation et l’historique sont conservés, et vous pourrez reprendre plus tard.`,
    disconnect: 'Déconnecter',
    disconnectFailed: 'Impossible d’arrêter la réception. Actualisez et réessayez.',
    resumeFailed: 'Impossible de reprendre la réception. Actualisez et réessayez.',
    unmountAllFailed: 'Impossible de détacher',
    groupAllFailed: 'Impossible de changer les messages de groupe reçus',
    connectorRenameTitle: 'Renommer le connecteur',
    connectorRenameMessage: ({ source, externalId }) =>
      `Choisissez un nom d’affichage. L’ID du connecteur (${source}) et l’ID du bot (${externalId}) ne changent pas.`,
    connectorRenamePlaceholder: 'Nom d’affichage du connecteur',
    connectorRenameEmpty: 'Le nom d’affichage ne peut pas être vide.',
    connectorRenameFailed: 'Impossible de renommer le connecteur',
    connectorRenameCloudBlockedTitle: 'Ce connecteur appartient à une autre machine',
    connectorRenameCloudBlockedBody:
      'Il a été déplacé vers un hôte de site, où il est à l’écoute. Renommez-le sur cette machine.',
    connectorDeleteConfirmTitle: ({ name }) =>
      `Supprimer définitivement le profil de connecteur « ${name} » ?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `Plateforme : ${platform}
ID du connecteur : ${source}
ID du bot : ${externalId}
${listener}
${session}
${credential}

La suppression arrête l’écoute sur cette machine, détache la conversation et retire la référence d’identifiant de ce connecteur. La conversation et son historique sont conservés. La valeur dans le coffre aussi, afin qu’aucun identifiant partagé ou récupérable ne soit perdu. Le bot n’est pas supprimé chez le fournisseur.`,
    connectorDeleteListenerState: ({ state }) => `Écoute sur cette machine : ${state}`,
    connectorDeleteSessionBound: ({ session }) =>
      `Conversation rattachée : ${session} (elle n’est pas supprimée)`,
    connectorDeleteSessionUnbound: 'Conversation rattachée : aucune',
    connectorDeleteCredentialConfigured: 'Identifiant : configuré (sa valeur reste dans le coffre)',
    connectorDeleteCredentialMissing: 'Identifiant : non configuré',
    connectorDeleteAction: 'Supprimer le profil',
    connectorDeleteFailed: 'Impossible de supprimer le profil de connecteur',
    connectorDeleteCloudBlockedTitle: 'Ce connecteur appartient à une autre machine',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `Il a été déplacé vers un hôte de site, où il est à l’écoute (${status}). Supprimez-le sur cette machine plutôt que de retirer le profil conservé ici.`,
    connectorDeleteDoneTitle: 'Profil de connecteur supprimé',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `Le profil de cette machine a disparu, mais le bot existe toujours chez ${platform} (ID externe : ${externalId}). Un agent doit-il vérifier précisément ce bot et vous aider à l’arrêter ou à le supprimer ? Vous verrez sa tâche avant de l’envoyer.`,
    connectorDeleteBotCleanupAction: 'Demander à l’agent',

    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `Ajoutez un connecteur de bot du modèle « ${templateId} » (propriétaire du modèle : ${pluginId}).`,
        `Activez d’abord la compétence générale norvo-inbox, puis la compétence de plateforme ${skill}.`,
        'Listez, en lecture seule, chaque utilisateur ou profil et chaque bot que gère l’outil en ligne de commande de la plateforme connecté localement, avec le nom et l’ID externe stable de chaque bot, et laissez-moi en choisir un. Ne prenez jamais par défaut le premier bot ni le bot actuel. Demandez-moi confirmation avant de créer un nouveau bot.',
        'Enregistrez l’ensemble complet des identifiants du bot choisi uniquement avec l’importateur privé de la compétence de plateforme, sous une clé de coffre propre à cette instance. Ne lisez ni ne découpez jamais les identifiants à la main, et ne laissez jamais leur texte en clair atteindre la conversation, les arguments de commande, les journaux ou la sortie ordinaire d’un outil.',
        `Créez ou réutilisez ensuite l’instance avec \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`, et prouvez avec \`norvo-host-cli inbox status\` que cet ID de source précis reçoit.`,
        CHOOSE_MOUNT,
        'Confirmez bound=true avec `norvo-host-cli inbox rooms <sourceId>`.',
        'Dites-moi ensuite simplement où il est rattaché : mes propres messages directs arrivent dans cette conversation, tandis que chaque groupe et chaque message direct d’autres personnes y reçoit un fil durable. Pour le déplacer plus tard, je le rattache depuis la commande Connecteurs de l’autre conversation, et il se détache d’ici de lui-même.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Connectez une nouvelle source de messages.',
      'Cherchez d’abord un modèle de connecteur configuré pour un compte. S’il y en a un, procédez ainsi : la compétence de plateforme liste les instances → j’en choisis une → ses identifiants sont importés de façon privée → vous créez l’instance de connecteur, et vous vous arrêtez là.',
      CHOOSE_MOUNT,
      'Ne créez jamais de source statique là où un modèle existe. N’envisagez une source légère faite maison que si aucun modèle ne prend en charge le protocole.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `Diagnostiquez la source de messages existante « ${name} » (ID du plugin : ${id}, ID exact de la source : ${sourceId}).`,
        `Activez d’abord la compétence ${skill}. Ne créez pas de bot, ne prenez pas un ID de modèle pour un ID d’instance, et ne touchez pas aux fichiers installés du plugin.`,
        'Examinez cette source précise et `norvo-host-cli inbox status`. S’il faut la rétablir, exécutez `norvo-host-cli inbox resume` pour cet ID de source uniquement, et confirmez qu’elle reçoit bien à la fin.',
      ].join(' '),

    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `Le connecteur « ${name} » n’est encore rattaché à aucune conversation : ses messages sont donc refusés.`,
        'Activez la compétence norvo-inbox, puis demandez-moi où le rattacher avec une carte de choix (outil `decision`, mode: choice) qui propose, dans cet ordre :',
        `1) « Un nouveau Wobba rien que pour ce connecteur (recommandé) » → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\` ;`,
        `2) « Cette conversation » → \`norvo-host-cli inbox bind ${sourceId}\` ;`,
        `3) « Une autre conversation » → demandez-moi laquelle, puis \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Ne choisissez jamais à ma place.',
        `Confirmez ensuite bound=true avec \`norvo-host-cli inbox rooms ${sourceId}\`, et dites-moi en une phrase où il est rattaché et comment ses messages arriveront.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'Je n’ai supprimé que le profil local d’un connecteur. Déterminez maintenant si son bot doit être mis hors ligne ou supprimé définitivement chez le fournisseur.',
        `Plateforme : ${platform} ; ancien ID du connecteur : ${source} ; ID externe stable du bot : ${externalId} ; nom d’affichage : ${displayName}.`,
        `Activez la compétence norvo-inbox et la compétence de plateforme ${platform}.`,
        'Listez de nouveau les bots de la plateforme, en lecture seule, et retrouvez cet ID externe stable précis. N’utilisez jamais le bot actuel, le bot par défaut ni le premier bot, et ne lisez ni n’affichez jamais d’identifiants.',
        'Expliquez si la plateforme permet d’arrêter, de dépublier ou de supprimer le bot, et ce que chaque option implique. Laissez-moi choisir, et demandez-moi une nouvelle confirmation avant de modifier quoi que ce soit chez le fournisseur.',
        'Si vous ne pouvez pas prouver qu’un bot est exactement celui-ci, arrêtez-vous et signalez-le sans toucher à un autre.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Déplacer vers un site',
    noSites: 'Aucun site disponible',
    noSitesHint:
      'Un connecteur a besoin de votre propre hôte de site pour fonctionner 24h/24 et 7j/7. Créez un site dans Sites ; son Agent s’installe automatiquement, puis vous pourrez y déplacer ce connecteur et sa conversation.',
    selectHost: 'Sélectionner l’hôte du site',
    trustWarning:
      'Après le déplacement, cette conversation peut lire et modifier les fichiers de l’hôte et le contenu du site. Assurez-vous de faire confiance à tous les groupes et contacts connectés.',
    deliveryAndBillingHint:
      'La réception s’interrompt quelques secondes ; la plateforme conserve les messages et les remet ensuite. Le déplacement ne coûte rien de plus, car le site est déjà facturé au mois.',
    deliveryGap:
      'La réception s’interrompt quelques secondes ; la plateforme conserve les messages et les remet ensuite.',
    title: ({ name }) => `Déplacer « ${name} » vers un site`,
    summary: ({ count, size }) =>
      `Déplacer ${count} ${plural({ count, singular: 'message', plural: 'messages' })} (${size}). Une sauvegarde complète reste sur cette machine ; seule la réception s’arrête.`,
    hostCapacity: ({ memory, used, capacity }) =>
      `${memory} GiB · ${used}/${capacity} conversations de connecteur`,
    capacityWarning: ({ memory, capacity, used }) =>
      `Cet hôte (${memory} GiB de RAM) est recommandé pour un maximum de ${capacity} conversations de connecteur ; il en héberge actuellement ${used}. En ajouter davantage peut ralentir les réponses.`,
  },
};
