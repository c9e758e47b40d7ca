import type { connectors as english } from '../en/connectors';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = [
  '受信待機に入ったら取り付けが必要です（未取り付けのコネクターはメッセージを拒否します）。',
  'ただし、どこに取り付けるかは私が決めます。',
  'このリクエストですでに指定していればそのとおりにし、そうでなければ選択カード（`decision` ツール、mode: choice）で一度だけ次の順に聞いてください：',
  '①「このコネクター専用の新しい Wobba（おすすめ）」→ `norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>`、',
  '②「この会話」→ `norvo-host-cli inbox bind <sourceId>`、',
  '③「別の会話」→ どの会話か聞いてから `norvo-host-cli inbox bind <sourceId> <sessionId>`。',
  '私の代わりに勝手に選ばず、他のセッションを自分で一覧表示・選択しないでください。',
].join('');

export const connectors: Translation<typeof english> = {
  connectors: {
    title: 'コネクター',
    tabConnectors: 'コネクター',
    tabMounted: '取り付け済み',
    recommended: 'おすすめ',
    connectedHeader: ({ count }) => `接続済み ${count} 件`,
    allAvailable: 'すべてのコネクター',
    searchPlaceholder: 'コネクターを検索',
    noMatch: '一致するコネクターはありません',
    empty: '接続できるものはまだありません',
    categoryAll: 'すべて',
    catIphone: 'iPhone',
    catProductivity: '仕事効率化',
    catCommunication: 'メッセージ',
    catData: 'データ',
    catDev: '開発',
    catLife: '暮らし',
    catOther: 'その他',
    abilityUse: '利用可能',
    abilityReceive: 'メッセージを受信',
    stateAttention: '要確認',
    statePaused: '一時停止中',
    stateConnected: '接続済み',
    stateAvailable: '未接続',
    stateComingSoon: '近日公開',
    stateUnavailable: 'このデバイスでは利用不可',
    allowed: '許可済み',
    stateNotAllowed: '未許可',
    stateDenied: '拒否済み',
    openSettings: '設定を開く',
    unverified: '未検証',
    connect: '接続',
    advanced: '詳細設定',
    directoryNote: '公開ディレクトリのコネクターです。Norvo ではまだ検証していません。',
    directoryConnectPrompt: 'Wobba に接続を任せる',
    extensionsHint: 'メッセージプラットフォームと MCP サービスは「コネクター」にまとめられました。',
    typeLabel: ({ platform }) => `${platform} コネクター`,
    iphoneFooter:
      '許可はいつでも iPhone の設定で取り消せます。Wobba が読み取るのはあなたが頼んだときだけで、書き込む前には確認します。',
    usableTitle: 'Wobba にできること',
    usableFooter: '参照はすぐに実行されます。データの追加や変更は、会話の権限モードに従います。',
    iphoneNeedsPhone:
      '管理するには iPhone で Norvo を開いてください。許可の確認は iPhone でのみ表示されます。',
    calendarName: 'カレンダー',
    calendarDesc: '予定の確認・追加',
    remindersName: 'リマインダー',
    remindersDesc: 'リマインダーの確認・追加・完了',
    contactsName: '連絡先',
    contactsDesc: '連絡先の検索',
    locationName: '位置情報',
    locationDesc: '頼まれたときに現在地を確認',
    alarmsName: 'アラーム',
    alarmsDesc: 'アラームとタイマーの作成・確認・取り消し',
    homeName: 'ホーム',
    homeDesc: '照明・プラグの確認と切り替え',
    healthName: 'Apple ヘルスケア',
    healthDesc: 'Apple ヘルスケアの歩数と睡眠を参照（読み取り専用）',
    toolCalendarRead: '予定を見る',
    toolCalendarWrite: '予定を追加',
    toolRemindersRead: 'リマインダーを見る',
    toolRemindersCreate: 'リマインダーを追加',
    toolRemindersComplete: 'リマインダーを完了',
    toolContactsSearch: '連絡先を検索',
    toolLocationCurrent: '現在地を取得（アプリを開いている間のみ）',
    toolAlarmsList: 'Norvo が設定したアラームとタイマーを確認',
    toolAlarmsSet: 'アラームやタイマーを作成',
    toolAlarmsCancel: 'アラームやタイマーを取り消し',
    toolHomeList: 'ホームアクセサリと状態を確認',
    toolHomeSet: '照明・プラグをオン／オフ、明るさを調整（鍵やドアは対象外）',
    toolHealthSteps: '歩数を読み取り',
    toolHealthSleep: '睡眠を読み取り',
    healthAskedByAgent:
      'エージェントがご質問に答えるには、Apple ヘルスケアのデータを読み取る必要があります。',
    healthSheetBody:
      'Norvo が歩数と睡眠を読み取るのは、エージェントへのご質問に答えるときだけです。Apple ヘルスケアへの書き込みや、広告目的の送信は行いません。',
    healthSheetReads: '読み取る項目：歩数、睡眠',
    healthSheetDetail:
      'データはご自身のコンピュータ上のエージェントにのみ渡されます。当社のサーバーでは収集しません。読み取るのは頼まれたときだけで、バックグラウンドでは読み取りません。',
    healthSheetStatus: '状態',
    healthStateAsked: 'アクセスを要求済みです。項目ごとの変更は iPhone で行えます。',
    healthManageHint:
      'iOS の「設定」>「プライバシーとセキュリティ」>「ヘルスケア」> Norvo で、歩数と睡眠のオン／オフを切り替えられます。',
    healthStateUnavailable: 'このデバイスでは Apple ヘルスケアを利用できません。',
    healthStateNotAsked: '未許可',
    healthNotNow: '今はしない',
    healthAuthorize: '許可する',
    healthManage: '管理',
  },
  inbox: {
    headerSourcesTitle: '取り付け済みのコネクター',
    headerMountAction: 'コネクターを取り付ける…',
    headerSourcesEmpty: 'この会話にはコネクターが取り付けられていません',
    emptyTitle: '受信トレイは空です',
    emptyDescription: '友だちとつながって、セッションの共有を始めましょう。',
    updates: '更新情報',
    roomsTab: '取り付け済みの会話',
    sourceSessionLink: '会話に取り付け済み →',
    sourceUnbind: 'この会話からの取り付けを解除',
    sourceUnbindConfirmTitle: ({ name }) => `"${name}" の取り付けを解除しますか？`,
    sourceUnbindConfirmBody:
      'この会話には、このコネクターからのメッセージが届かなくなります。コネクターは受信待機を続けますが、もう一度会話に取り付けるまで新しいメッセージを拒否します。',
    sourceUnbindAction: '取り付けを解除',
    mountPickerTitle: 'この会話にコネクターを取り付ける',
    mountPickerEmpty: '取り付けられるコネクターがありません。先に「コネクター」ページで追加してください。',
    mountPickerUnmountedGroup: '未取り付け · 選択可能',
    mountPickerMountedElsewhereGroup: '別の会話に取り付け済み · 選択すると移動',
    mountPickerBoundHint: ({ session }) => `"${session}" に取り付け済み`,
    mountConfirmTitle: ({ name }) => `"${name}" をこの会話に取り付けますか？`,
    mountConfirmBody: '受信したメッセージがこの会話に届き、エージェントが自動で起動します。',
    mountConfirmMoveWarn: ({ name, session }) =>
      `"${name}" は現在 "${session}" に取り付けられています。移動すると、その会話は新しいメッセージを受信しなくなります。`,
    mountConfirmPermissionWarn:
      '\u26a0\ufe0f この会話は広い権限で動作しています。コマンドを実行できるエージェントが、外部からの信頼できないメッセージで動くことになります。先に権限を絞ることをご検討ください。',
    mountAction: '取り付ける',
    mountFailed: 'コネクターを取り付けられませんでした',
    stillMounted: ({ name }) =>
      `"${name}" からのメッセージは、引き続きこの会話に届きます。もう一度お試しください。`,
    mountDone: ({ name }) => `"${name}" を取り付けました。そのメッセージがこの会話に届くようになります。`,
    seeAll: 'すべて表示',
    sourcesTitle: 'メッセージソース',
    manageSources: 'メッセージソースを管理',
    sourcesSubtitleSimple:
      '接続はコネクタープラグインごとに管理されます。DM と Bot へのメンションは、コネクターを取り付けた会話にすぐ届きます。グループごとに、その下に専用のスレッドが作られます。',
    availableSources: 'メッセージソース',
    customSources: '接続済みのその他のソース',
    subscriptionsEmpty: 'カスタムのサブスクリプションはまだありません',
    addSubscription: 'カスタムのサブスクリプションを追加',
    mountedEmpty: '取り付け済みのコネクターはまだありません',
    mountedEmptyHint:
      'コネクターは、取り付けられた会話にのみメッセージを届けます。それまでに届いたものは拒否します。会話の「コネクター」メニューから取り付けるか、設定中のエージェントに取り付けを任せてください。',
    mountedSummary: ({ count, platforms }) => `${count} 個のコネクタ · ${platforms}`,
    mountedSummaryCount: ({ count }) => `${count} 個のコネクタ`,
    mountedExpand: '表示',
    mountedCollapse: '隠す',
    unmountAllConfirmTitle: ({ source }) => `この会話から ${source} の取り付けを解除しますか？`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `「${conversation}」から ${count} 個のコネクタの取り付けを解除しますか？`,
    unmountAllConfirmBody:
      '会話と履歴は残ります。コネクターは受信待機を続けますが、もう一度取り付けるまで新しいメッセージを拒否します。',
    unmountAllAction: 'すべて取り付け解除',
    detailStatusTitle: '状態',
    detailReception: '受信',
    detailStopReceiving: '受信を停止',
    detailMountTitle: 'マウント先の会話',
    detailMountFooter:
      'メッセージは、このコネクタのマウント先の会話にのみ届きます。マウント先がない間は拒否されます。',
    detailMountedOn: '会話',
    detailOpenConversation: '開く',
    detailUnmountedHint: '未マウント：届いたメッセージは拒否されます',
    detailGroupTitle: 'グループメッセージ',
    detailGroupReceive: '受信する範囲',
    detailPermissionTitle: '権限',
    detailPermissionMode: '権限モード',
    detailPermissionFooter:
      'Agent がこれらのメッセージに対してできることは、マウント先の会話の権限モードで決まります。変更はその会話で行ってください。',
    detailManageTitle: '管理',
    sourceActionResume: '受信を再開',
    sourceActionDiagnose: 'エージェントに聞く',
    sourceActionMount: '取り付け…',
    sourceActionConnect: '接続',
    sourceActionOpen: '会話を開く',
    groupAllTitle: 'すべてのメッセージ',
    groupAllOn: 'オン',
    groupAllOff: '@ と DM のみ',
    groupAllHint:
      '「すべてのメッセージ」では、まず小さなモデルが一つずつ読みます。あなたの対応が必要なものだけがエージェントを起動し、役立つ情報はコンテキストとして保持され、雑談は無視されます。',
    groupAllPromptTitle: 'Bot への @ メンションがないグループメッセージも受信しますか？',
    groupAllToday: ({ received, woken, noted }) =>
      `本日: 受信 ${received} 件 · エージェントを起動 ${woken} 件 · 保持 ${noted} 件`,
    groupAllNoModel:
      '判断モデルを利用できないため、グループではエージェントへのメンションにのみ返信します。設定 › 判断モデル で設定してください。',
    migrateVaultStillLocked:
      '保管庫はまだロックされています。ターミナルで入力したパスフレーズを確認して、もう一度お試しください。',
    migrateNoCredential:
      '保管庫にこのソースの Bot の認証情報がありません。もう一度接続してから会話を移動してください。',
    migrateWorkspaceMismatch:
      'このセッションは専用のフォルダーで動作していますが、移動するのはソースのワークスペースだけです。プロジェクトのプロンプトと非公開のメモリは移動されません。ソースのワークスペースで動作するセッションにコネクターを取り付けるか、先にファイルをそこへ移してください。',
    sourceStatusUnmountedShort: '未マウント',
    sourceStatusListening: '受信待機中',
    sourceStatusReconnecting: '再接続中',
    sourceStatusPaused: '停止中',
    sourceStatusNotEnabled: '未有効',
    sourceStatusConnecting: '接続中',
    sourceStatusNotInstalled: '未インストール',
    sourceStatusNotConnected: '未サインイン',
    sourceStatusChecking: '確認中',
    sourceStatusAwaitingFirstMessage: '受信待機中ですが未取り付けのため、メッセージは拒否されます',
    sourceNextPollHint: ({ minutes }) =>
      Number(minutes) <= 0
        ? '次回のポーリングはまもなく実行されます'
        : `次回のポーリングまで約 ${minutes} 分`,
    sourceUnboundRejected: ({ count, time }) =>
      `${count} 件のメッセージが未配信（未取り付け） · 最終 ${time}`,
    sourceActionResumeShort: '再開',
    tabAvailable: '利用可能',
    tabConnected: '接続済み',
    searchConnectors: 'コネクタを検索',
    searchNoMatch: '一致するコネクタはありません',
    connectedEmpty: 'コネクタはまだありません。「利用可能」から選んで接続してください。',
    groupPlatforms: 'プラットフォーム',
    groupOtherSources: 'その他のソース',
    connectAction: '接続',
    addCustomOption: '別のソース',
    addCustomOptionHint: '一覧にない場合は、エージェントが一緒に設定します',
    addSourceSimpleHint:
      'コネクターが有効になると、取り付け先を Agent が質問します。新しい Wobba、この会話、別の会話から選べます。後から、どの会話の「コネクター」メニューでも移動できます。',
    addSourcePickerTitle: 'メッセージプラットフォームを選択',
    addSourcePickerHint:
      'プラットフォームを選択してください。コンピューターの CLI がすでに管理している Bot をエージェントが一覧表示し、その中から接続するものを選べます。',
    addAccountOptionHint: ({ label }) => `${label} を追加`,
    addConnectorAccountHint: ({ platform }) => `${platform} アカウントを接続`,
    addConnectorBotHint: ({ platform }) => `既存の ${platform} Bot を選択するか、新しく作成してください`,
    disconnectConfirmTitle: '受信を停止しますか？',
    disconnectConfirmMessage: ({ name }) =>
      `コネクターインスタンス、セッションの紐付け、履歴は保持したまま、"${name}" からのメッセージの受信を停止します。後で再開できます。`,
    disconnect: '切断',
    disconnectFailed: '受信を停止できませんでした。更新して、もう一度お試しください。',
    resumeFailed: '受信を再開できませんでした。更新して、もう一度お試しください。',
    unmountAllFailed: '取り付けを解除できませんでした',
    groupAllFailed: '受信するグループメッセージを変更できませんでした',
    connectorRenameTitle: 'コネクターの名前を変更',
    connectorRenameMessage: ({ source, externalId }) =>
      `表示名をカスタマイズできます。コネクター ID（${source}）と Bot ID（${externalId}）は変わりません。`,
    connectorRenamePlaceholder: 'コネクターの表示名',
    connectorRenameEmpty: '表示名を入力してください。',
    connectorRenameFailed: 'コネクターの名前を変更できませんでした',
    connectorRenameCloudBlockedTitle: 'このコネクターは別のマシンにあります',
    connectorRenameCloudBlockedBody:
      'サイトホストに移されており、そこで待ち受けています。名前はそのマシン上で変更してください。',
    connectorDeleteConfirmTitle: ({ name }) => `コネクタープロファイル "${name}" を完全に削除しますか？`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `プラットフォーム: ${platform}
コネクター ID: ${source}
Bot ID: ${externalId}
${listener}
${session}
${credential}

削除するとローカルでの待ち受けが止まり、セッションの取り付けが解除され、このコネクタープロファイルからインスタンスの認証情報の参照が削除されます。セッションとチャット履歴は残ります。共有されている、または復元可能な認証情報を誤って削除しないよう、保管庫の値は既定で保持されます。ベンダー側の Bot は自動では削除されません。`,
    connectorDeleteListenerState: ({ state }) => `ローカルの待ち受け: ${state}`,
    connectorDeleteSessionBound: ({ session }) =>
      `取り付け済みのセッション: ${session}（セッション自体は削除されません）`,
    connectorDeleteSessionUnbound: '取り付け済みのセッション: なし',
    connectorDeleteCredentialConfigured: '認証情報: 設定済み（値は保管庫に残ります）',
    connectorDeleteCredentialMissing: '認証情報: 未設定',
    connectorDeleteAction: 'コネクタープロファイルを削除',
    connectorDeleteFailed: 'コネクタープロファイルを削除できませんでした',
    connectorDeleteCloudBlockedTitle: 'このコネクターは別のマシンにあります',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `所有状態: ${status}。サイトホストに移されており、そこで待ち受けています。保持されているローカルのコネクタープロファイルを削除するのではなく、そのマシン上で削除してください。`,
    connectorDeleteDoneTitle: 'コネクタープロファイルを削除しました',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `ローカルのコネクタープロファイルは削除されましたが、${platform} の Bot（${externalId}）はベンダーのプラットフォーム上にまだ存在します。エージェントの下書きを開いて、この正確な Bot を再確認し、停止または完全削除の手順を案内してもらいますか？`,
    connectorDeleteBotCleanupAction: 'エージェントに聞く',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `"${templateId}" Bot コネクターを追加してください（テンプレート所有者: ${pluginId}）。`,
        `汎用の norvo-inbox スキルを有効化し、続いて ${skill} プラットフォームスキルを有効化してください。`,
        'ローカルで認証済みの CLI が管理しているすべてのユーザー/プロファイルと Bot を読み取り専用で一覧表示し、各 Bot の名前と安定した外部 ID を示したうえで、私に 1 つ選択してもらってください。',
        '最初または現在の Bot を黙って選ばないでください。',
        'リモートに Bot を作成する前に確認してください。',
        '選択された Bot の完全なドライバー認証情報一式を、インスタンス用の保管庫キーの下に保存するには、プラットフォームスキルの非公開インポーターのみを使用してください。',
        '認証情報を手作業で取得したり分割したりしないでください。',
        '平文をチャット、argv、ログ、通常のツール出力に出さないでください。',
        `その後、\`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <非シークレットの小文字ラベル> --external-id <stableBotId> --credential-key <インポーターが返した保管庫キー> --id <stableSourceId> --name <表示名>\` でインスタンスを作成するか再利用し、\`norvo-host-cli inbox status\` でその正確な sourceId が受信待機状態に入ったことを確認してください。`,
        CHOOSE_MOUNT,
        '`norvo-host-cli inbox rooms <sourceId>` で bound=true を読み戻してください。',
        'そのうえで、どの会話に取り付けたかをわかりやすく伝えてください: 自分の DM はその会話に直接届き、グループや他の人からの DM にはそれぞれその下に専用のスレッドが作られます。',
        '後で移動する場合は、移動先の会話の「コネクター」メニューから取り付けると、移動元の取り付けは自動で解除されます。',
      ].join(''),

    addSourceAgentPrompt: [
      '新しいメッセージソースを接続してください。',
      'まず、アカウントでインスタンス化されたコネクターのテンプレートがないか確認します。',
      'ある場合は次の手順に従ってください: プラットフォームスキルで Bot インスタンスを一覧表示 → ユーザーが 1 つ選択 → 非公開の認証情報をインポート → コネクターインスタンスを作成し、そこで止めます。',
      CHOOSE_MOUNT,
      '既存のテンプレートに対して静的なソースを作成しないでください。',
      'プロトコルに対応するテンプレートがない場合にのみ、簡易なカスタムソースを検討してください。',
    ].join(''),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `既存のメッセージソース "${name}"（プラグイン ID: ${id}、ソース ID: ${sourceId}）を診断してください。`,
        `まず ${skill} スキルを有効化してください。`,
        'Bot を作成したり、テンプレート ID をインスタンス ID として扱ったり、インストール済みのプラグインファイルを変更したりしないでください。',
        'この正確なソースと `norvo-host-cli inbox status` を確認し、復旧が必要な場合は、このソース ID に対してのみ `norvo-host-cli inbox resume` を実行してから、受信待機状態に入ったことを確認してください。',
      ].join(''),

    /** `nameInCommand` is the name as a shell takes it between double quotes. */
    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `コネクター「${name}」はまだどの会話にも取り付けられておらず、受信したメッセージは拒否されています。`,
        'norvo-inbox スキルを有効化してから、選択カード（`decision` ツール、mode: choice）で取り付け先を次の順に聞いてください：',
        `①「このコネクター専用の新しい Wobba（おすすめ）」→ \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`、`,
        `②「この会話」→ \`norvo-host-cli inbox bind ${sourceId}\`、`,
        `③「別の会話」→ どの会話か聞いてから \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`。`,
        '私の代わりに勝手に選ばないでください。',
        `取り付け後は \`norvo-host-cli inbox rooms ${sourceId}\` で bound=true を確認し、どこに取り付けたか、今後メッセージがどう届くかを一文で教えてください。`,
      ].join(''),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        'ローカルのコネクタープロファイルだけを削除しました。',
        '次に、対応するベンダー側の Bot を停止するか完全に削除すべきかを判断してください。',
        `プラットフォーム: ${platform}。`,
        `以前のコネクター ID: ${source}。`,
        `安定した Bot の外部 ID: ${externalId}。`,
        `表示名: ${displayName}。`,
        `norvo-inbox スキルと ${platform} プラットフォームスキルを有効化してください。`,
        '読み取り専用でプラットフォームの Bot を再度一覧表示し、この正確な安定した外部 ID と照合してください。',
        '現在/既定/最初の Bot を使用せず、認証情報を読んだり表示したりしないでください。',
        'プラットフォームが停止、公開取り消し、完全削除のどれに対応しているか、それぞれの影響とともに説明してください。',
        'ベンダー側で書き込みを行う前に、私に明示的に選んでもらい、もう一度確認してください。',
        '正確な識別情報を証明できない場合は、別の Bot には一切触れずに中止してください。',
      ].join(''),
  },
  connectorMigration: {
    moveToSite: 'サイトに移動',
    noSites: '利用できるサイトはありません',
    noSitesHint:
      'コネクターを 24 時間動かすには、専用のサイトホストが必要です。「サイト」でサイトを作成すると、エージェントが自動でインストールされ、このコネクターと会話をそこへ移動できます。',
    selectHost: 'サイトホストを選択',
    trustWarning:
      '移動後、この会話はホストのファイルとサイトの内容を読み書きできます。接続しているすべてのグループと連絡先が信頼できることを確認してください。',
    deliveryAndBillingHint:
      '受信は数秒間止まりますが、メッセージはプラットフォームに保持され、後で届きます。サイトはすでに月額で課金されているため、移行に追加料金はかかりません。',
    deliveryGap: '受信は数秒間止まりますが、メッセージはプラットフォームに保持され、後で届きます。',
    title: ({ name }) => `“${name}” をサイトに移動`,
    summary: ({ count, size }) =>
      `${count} 件のメッセージ（${size}）を移動します。完全なバックアップはこのマシンに残ります。停止するのは受信のみです。`,
    hostCapacity: ({ memory, used, capacity }) => `${memory} GiB · ${used}/${capacity} 件のコネクター会話`,
    capacityWarning: ({ memory, capacity, used }) =>
      `このホスト（メモリ ${memory} GiB）は最大 ${capacity} 件のコネクター会話に推奨されます。現在 ${used} 件をホストしています。さらに追加すると応答が遅くなる可能性があります。`,
  },
};
