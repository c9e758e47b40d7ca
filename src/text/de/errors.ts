/** What went wrong, said to a person. */
import type { errors as english } from '../en/errors';
import { plural } from '../en/plural';
import type { Translation } from '../textTable';

export const errors: Translation<typeof english> = {
  errors: {
    queueWithdrawTitle: 'Wartende Nachricht konnte nicht zurückgezogen werden',
    queueAlreadyClaimed:
      'Die Nachricht wurde empfangen oder steht nicht mehr in der Warteschlange. Der Composer wurde nicht geändert. Sieh dir die ursprüngliche Nachricht in der Unterhaltung an.',
    queueWithdrawFailed:
      'Das Zurückziehen ist fehlgeschlagen. Die ursprüngliche Nachricht bleibt in der Warteschlange; versuche es erneut, wenn du verbunden bist.',
    networkError: 'Netzwerkfehler aufgetreten',
    serverError: 'Serverfehler aufgetreten',
    unknownError: 'Ein unbekannter Fehler ist aufgetreten',
    connectionTimeout: 'Zeitüberschreitung der Verbindung',
    authenticationFailed: 'Authentifizierung fehlgeschlagen',
    permissionDenied: 'Zugriff verweigert',
    fileNotFound: 'Datei nicht gefunden',
    invalidFormat: 'Ungültiges Format',
    operationFailed: 'Vorgang fehlgeschlagen',
    tryAgain: 'Bitte versuche es erneut',
    contactSupport: 'Wende dich an den Support, wenn das Problem weiterhin besteht',
    sessionNotFound: 'Sitzung nicht gefunden',
    voiceSessionFailed: 'Sprachsitzung konnte nicht gestartet werden',
    voiceServiceUnavailable: 'Der Sprachdienst ist vorübergehend nicht verfügbar',
    oauthInitializationFailed: 'OAuth-Ablauf konnte nicht gestartet werden',
    tokenStorageFailed: 'Authentifizierungs-Token konnten nicht gespeichert werden',
    oauthStateMismatch: 'Sicherheitsprüfung fehlgeschlagen. Bitte versuche es erneut',
    tokenExchangeFailed: 'Autorisierungscode konnte nicht eingetauscht werden',
    oauthAuthorizationDenied: 'Die Autorisierung wurde verweigert',
    webViewLoadFailed: 'Authentifizierungsseite konnte nicht geladen werden',
    failedToLoadProfile: 'Benutzerprofil konnte nicht geladen werden',
    userNotFound: 'Benutzer nicht gefunden',
    sessionDeleted: 'Die Sitzung wurde gelöscht',
    sessionDeletedDescription: 'Diese Sitzung wurde endgültig entfernt',
    fieldError: ({ field, reason }) => `${field}: ${reason}`,
    validationError: ({ field, min, max }) => `${field} muss zwischen ${min} und ${max} liegen`,
    retryIn: ({ seconds }) =>
      `Erneut versuchen in ${seconds} ${plural({ count: seconds, singular: 'Sekunde', plural: 'Sekunden' })}`,
    errorWithCode: ({ message, code }) => `${message} (Fehler ${code})`,
    disconnectServiceFailed: ({ service }) => `${service} konnte nicht getrennt werden`,
    connectServiceFailed: ({ service }) =>
      `${service} konnte nicht verbunden werden. Bitte versuche es erneut.`,
    failedToLoadFriends: 'Freundesliste konnte nicht geladen werden',
    failedToAcceptRequest: 'Freundschaftsanfrage konnte nicht angenommen werden',
    failedToRejectRequest: 'Freundschaftsanfrage konnte nicht abgelehnt werden',
    failedToRemoveFriend: 'Freund konnte nicht entfernt werden',
    searchFailed: 'Suche fehlgeschlagen. Bitte versuche es erneut.',
    failedToSendRequest: 'Freundschaftsanfrage konnte nicht gesendet werden',
  },
  loadError: {
    timeout: 'Das Laden hat zu lange gedauert',
    offline: 'Dieser Computer ist gerade nicht erreichbar',
    network: 'Verbindung verloren',
    auth: 'Deine Anmeldung ist abgelaufen',
    failed: 'Diese Seite konnte nicht geladen werden',
    timeoutHint:
      'Das Netzwerk ist vielleicht langsam, oder der Computer reagiert nicht. Prüfe deine Verbindung und tippe dann auf „Neu laden“.',
    offlineHint:
      'Vergewissere dich, dass der Computer eingeschaltet und online ist, und tippe dann auf „Neu laden“.',
    networkHint: 'Prüfe das Netzwerk deines Smartphones und tippe dann auf „Neu laden“.',
    authHint: 'Melde dich erneut an und tippe dann auf „Neu laden“.',
    failedHint:
      'Tippe auf „Neu laden“, um es erneut zu versuchen. Wenn es weiterhin fehlschlägt, siehst du unter „Details“, warum.',
    retry: 'Neu laden',
    retrying: 'Wird neu geladen…',
    details: 'Details',
    actionHint: 'Das hat nicht geklappt. Prüfe deine Verbindung und versuche es erneut.',
    offlineEmptyTitle:
      'Dein Computer ist offline, deshalb kann diese Unterhaltung noch nicht angezeigt werden',
    offlineEmptyHint: 'Sie lädt von selbst, sobald der Computer wieder online ist.',
    loadingConversation: 'Unterhaltung wird geladen…',
  },
  humanError: {
    quota: 'Das Modellkontingent ist aufgebraucht, deshalb geht das gerade nicht',
    tenantSeatExpired:
      'Der Platz Ihrer Organisation ist abgelaufen. Bitte wenden Sie sich an Ihren Administrator',
    tenantDisabled: 'Deine Organisation hat deinen Zugang deaktiviert',
    tenantPoolExhausted: 'Das Team-Abo-Kontingent ist vorerst aufgebraucht',
    switchModel: 'Modell wechseln',
    modelUnavailable: 'Dieses Modell ist auf diesem Computer nicht verfügbar',
    stillRunning: 'Noch in Arbeit — schau später wieder vorbei',
    network: 'Das Netzwerk fiel aus, bevor es fertig war',
    permission: 'Für diesen Schritt fehlt die Berechtigung',
    toolFailed: 'Ein Schritt hat nicht geklappt',
    dreamFailed: 'Das Aufräumen des Gedächtnisses wurde diesmal nicht fertig',
    invalidImage: 'Das Bild war ungültig und wurde übersprungen',
    contentBlocked: 'Dieser Inhalt wurde von der Sicherheitsrichtlinie blockiert',
    sessionNeedsRepair: 'Diese Unterhaltung muss repariert werden, bevor sie weitergehen kann',
    failed: 'Das wurde nicht fertig',
    headline: ({ title, reason }) => `${title} wurde nicht fertig: ${reason}`,
    headlineFailed: ({ title }) => `${title} wurde nicht fertig`,
    details: 'Details',
    reportIssue: 'Problem melden',
  },
};
