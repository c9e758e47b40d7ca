/*
 * Holds the Japanese wording for the app's frame: startup and connection failures, update prompts,
 * the changelog, command palette, shortcuts, sidebar and demo mode. Unlike a purely literal table
 * it imports real values, the product name and two cloud hosts. Strings that use only those are
 * built once when the module loads, while texts that depend on a situation are functions called
 * with named values.
 */
import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

/**
 * Some sentences take the app's name from `PRODUCT_NAME` and others spell it out, so changing the
 * constant alone does not alter every mention.
 */
export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    // Appends the raw error after the Japanese text, so that part appears in whatever language the
    // error was written in.
    startFailed: ({ error }) => `アプリの起動が完了しませんでした: ${error}`,
    daemonFailedTitle: 'ローカルのバックグラウンドサービスを起動できませんでした',
    daemonKindBinaryNotFound:
      'サービスのプログラムファイルが見つかりませんでした。通常は、アプリを再インストールすると解決します。',
    daemonKindSpawnFailed:
      'オペレーティングシステムがバックグラウンドプロセスの起動を拒否しました。権限とウイルス対策ソフトを確認してください。',
    daemonKindSocketTimeout: 'サービスは起動しましたが、IPC チャンネルが時間内に応答しませんでした。',
    daemonKindTimeout: 'ローカルのバックグラウンドサービスへの接続に時間がかかっています。',
    // The path is shown in full so that the user can find the log.
    daemonLogPathLabel: ({ path }) => `ログファイル: ${path}`,
    daemonRetryButton: 'ローカルサービスを再起動',
    daemonRetryingButton: '再起動中…',
    proxyRefusedTitle: 'システムのプロキシ経由で接続できませんでした',
    // Describes one specific case: a system proxy that is still switched on while the app behind
    // it has quit. It advises reopening that app or turning the proxy off, not changing region as
    // the two hints below do.
    proxyRefusedHint: ({ server }) =>
      `ローカルのプロキシ経由で ${server} に接続できませんでした。システムのプロキシがオンのまま、プロキシや VPN のアプリが終了している可能性があります。アプリを開き直すか、システムのプロキシをオフにして、もう一度お試しください。`,
    // Serves as the heading, with the cause left to a separate hint, so it stays true for a
    // timeout as well as a network failure.
    serverUnreachableTitle: ({ server }) => `${server} に接続できません`,
    // For a connection that got no answer in time; the next hint is for one that could not be
    // established at all. Both suggest switching region, which the two switch labels further down
    // offer.
    serverTimeoutHint: ({ server }) =>
      `${server} への接続がタイムアウトしました。ネットワークやプロキシを確認するか、サービスのリージョンを切り替えてください。`,
    // `server` is followed directly by への, so pass a plain host or address without closing
    // punctuation.
    serverNetworkHint: ({ server }) =>
      `${server} へのネットワーク接続を確立できませんでした。インターネット接続やプロキシを確認するか、サービスのリージョンを切り替えてください。`,
    checkNetworkHint: 'インターネット接続やプロキシを確認してください。',
    // Shows which server was being contacted, which helps a user decide between the two regions.
    targetServerLabel: ({ server }) => `接続先サーバー: ${server}`,
    retryAction: '再試行',
    switchToGlobal: `グローバル（${GLOBAL_CLOUD_HOST}）に切り替え`,
    switchToCn: `中国本土（${CN_CLOUD_HOST}）に切り替え`,
    rawErrorLabel: '技術的な詳細',
  },
  foreignDaemon: {
    title: '使用中のバックグラウンドサービスは、このアプリのものではありません',
    body: 'このアプリの外で起動された別の Norvo のバックグラウンドプロセスが、このウィンドウに接続しています。組み込みプラグインや修正が、このバージョンと一致しない可能性があります。',
    pid: 'プロセス',
    exe: 'パス',
    version: 'バージョン',
    expectedExe: '本来のパス',
    restart: 'このアプリのバックグラウンドサービスとして再起動',
    restarting: '再起動中…',
    restartFailed: 'バックグラウンドサービスを再起動できませんでした',
    reasonExe: 'プログラムファイルが異なります',
    reasonCommit: 'ビルドが異なります',
    reasonPlugins: '組み込みプラグインがありません',
    restartNote:
      'そのプロセスを停止します。ご自身の launchd/systemd/スクリプトで起動している場合、再び起動されることがあります。',
  },
  updateBanner: {
    updateAvailable: 'アップデートがあります',
    pressToApply: '押すとアップデートを適用します。',
    whatsNew: '新着情報',
    seeLatest: '最新のアップデートと改善点を確認',
    nativeUpdateAvailable: 'アプリのアップデートがあります',
    tapToUpdateAppStore: 'App Store に進んでインストールしてください。',
    tapToUpdatePlayStore: 'Play ストアに進んでインストールしてください。',
    desktopUpdateAvailable: 'デスクトップアプリのアップデートがあります',
    // Any falsy version, such as undefined or an empty string, selects the generic sentence, so no
    // gap is left where the number would go. "2.1.0" gives "バージョン 2.1.0 をインストールできます".
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `バージョン ${version} をインストールできます`
        : 'デスクトップアプリの新しいバージョンをインストールできます',
    downloadingGeneric: 'アップデートをダウンロード中…',
    // Adds the percent sign itself, so pass a number such as 60. When no progress is known, the
    // generic string above avoids printing "undefined%".
    downloading: ({ progress }) => `ダウンロード中... ${progress}%`,
    readyToRestart: 'ダウンロードが完了しました。再起動するとインストールされます。',
    confirmUpdate: 'インストール',
    restartNow: '今すぐ再起動',
    forceNativeTitle: 'アップデートが必要です',
    // Both branches are fragments that must run straight into してください. "3.0.0" yields "続けるにはバージョン
    // 3.0.0 以降をインストールしてください", and no version yields "続けるにはアップデートしてください". Rewording one fragment
    // means checking the joined sentence.
    forceNativeBody: ({ version }) =>
      `このバージョンはサポートが終了しました。続けるには${version ? `バージョン ${version} 以降をインストール` : 'アップデート'}してください。`,
    forceNativeAction: '今すぐアップデート',
    forceOtaTitle: '重要なアップデートの準備ができました',
    forceOtaBody: '重要なアップデートをダウンロードしました。続けるには、再起動して適用してください。',
    forceOtaAction: '今すぐ再起動',
    forceOtaDownloading: '重要なアップデートをダウンロード中…',
    forceRetry: '再試行',
    desktopInstallBlockedTitle: `アップデートするには ${PRODUCT_NAME} を「アプリケーション」に移動`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} は、自身をアップデートできない場所で実行されています。${PRODUCT_NAME} を終了して「アプリケーション」フォルダーにドラッグし、そこから開いてください。`,
    desktopInstallDetails: '詳細',
    desktopInstallReasonMountedVolume: 'マウントされたディスクイメージ（DMG）から実行中',
    desktopInstallReasonAppTranslocation: 'macOS が割り当てた一時的な場所から実行中（App Translocation）',
    desktopInstallReasonReadOnlyVolume: '読み取り専用のボリュームから実行中',
    desktopInstallReasonExternalVolume: '外付けドライブから実行中',
    desktopInstallReasonNotWritable: `${PRODUCT_NAME} のあるフォルダーに書き込めません`,
    desktopRemoteUpgradeBlocked: `ここからはアップデートできません。そのマシンで ${PRODUCT_NAME} を「アプリケーション」フォルダーに移動し、開き直してください。`,
    desktopUpdateNotApplied: 'アップデートは適用されませんでした',
    // `expected` is the version that was attempted and `actual` the one running after the restart.
    // Swapping them would still read as a valid sentence, so the mistake would be easy to miss.
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `${expected} へのアップデートを試みましたが、${PRODUCT_NAME} は ${actual} で再起動しました。`,
    // Kept apart from the body so it can be left out when no reason is known.
    desktopUpdateNotAppliedReason: ({ reason }) => `理由: ${reason}`,
    desktopUpdateRetry: '再試行',
  },
  changelog: {
    // Adds the word for version itself; passing "v1.4" would print "バージョン v1.4".
    version: ({ version }) => `バージョン ${version}`,
    noEntriesAvailable: 'リリースノートはまだありません',
  },
  commandPalette: {
    placeholder: 'コマンドを入力または検索...',
    newSession: '新しい会話',
    newSessionHint: '新しい会話を始めます',
    sessions: '会話',
    allSessions: 'すべての会話を表示',
    allSessionsHint: '会話の履歴を見ます',
    settingsHint: '環境設定を変更します',
    navigation: '移動',
    accountHint: 'アカウントを管理します',
    connectDevice: 'デバイスを接続',
    connectDeviceHint: 'Web から新しいデバイスを接続します',
    switchSession: '会話に切り替え',
    recentSessions: '最近の会話',
    signOutHint: 'アカウントからサインアウトします',
    system: 'システム',
    developerMenu: '開発者メニュー',
    developerHint: '開発者ツールを開きます',
    developer: '開発者',
    // Labels a conversation by its id, inserted unshortened.
    sessionName: ({ id }) => `会話 ${id}`,
    general: '一般',
    results: '検索結果',
  },
  shortcuts: {
    screenTitle: 'キーボードショートカット',
    entrySubtitle: 'キーボードショートカットの確認とカスタマイズ',
    footer:
      '一部のショートカットはオン／オフを切り替えられます。Windows と Linux では、⌘ は Ctrl と表示されます。',
    unavailableTitle: 'このデバイスではキーボードショートカットを使えません',
    unavailableFooter: 'キーボードショートカットは Web 版とデスクトップアプリで使えます。',
    categories: { composer: '入力欄', session: '会話', navigation: '移動' },
    items: {
      enterToSend: {
        title: 'メッセージを送信',
        description: 'Enter を押すと送信します。オフにすると、Enter で改行し、⌘+Enter で送信します。',
      },
      steerSend: {
        title: '実行中の作業に反映',
        description:
          '入力欄の内容を先に反映します。入力欄が空の場合は、送信待ちのメッセージを古い順に反映します。',
      },
      cyclePermissionMode: {
        title: '権限モードを順に切り替え',
        description: '入力欄を離れずに、権限モード（既定、計画、編集を自動承認、…）を切り替えます。',
      },
      abortTurn: { title: 'エージェントを停止', description: '実行中の作業を中止します。' },
      commandPalette: {
        title: 'コマンドパレット',
        description: 'コマンドのクイックパレットを開きます。',
      },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `アカウント: ${name}` },
  review: {
    enjoyingApp: 'アプリを気に入っていただけましたか？',
    feedbackPrompt: 'ぜひご感想をお聞かせください。',
    yesILoveIt: 'はい、とても',
    notReally: 'あまり',
  },
  demo: {
    banner: 'デモモードです。サインインすると、すべての機能を使えます。',
    subtitle: 'AI エージェントのデモ',
    emptyDescription: 'メッセージを送信して、Norvo の動きをお試しください。',
    inputPlaceholder: '何でも聞いてください...',
    modeLabel: 'デモ',
  },
};
