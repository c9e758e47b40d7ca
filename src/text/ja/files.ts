/*
 * Supplies the Japanese wording for file browsing and preview, storage cleanup and the
 * working-directory picker. Entries are either fixed strings or arrow functions that take one
 * object of named values and return the finished sentence. Nothing here measures, rounds or
 * localises those values, so callers must pass them ready to print. The English table is imported
 * as a type only: it fixes the expected shape at compile time and adds no runtime dependency.
 */
import type { files as english } from '../en/files';
import type { Translation } from '../textTable';

/**
 * The three top-level keys become top-level keys of the merged Japanese table, because the
 * language index spreads this object. The file strings therefore sit one level down, under a
 * `files` key inside the `files` export.
 */
export const files: Translation<typeof english> = {
  files: {
    searchPlaceholder: 'ファイルを検索...',
    detachedHead: 'detached HEAD',
    // Japanese needs no plural forms, so the counter 件 follows any number: staged 2 and unstaged 0
    // give "ステージ済み 2 件 • 未ステージ 0 件". Zero is printed, not hidden.
    summary: ({ staged, unstaged }) => `ステージ済み ${staged} 件 • 未ステージ ${unstaged} 件`,
    notRepo: 'Git リポジトリではありません',
    notUnderGit: 'このディレクトリは Git で管理されていません',
    searching: 'ファイルを検索中...',
    noFilesFound: 'ファイルが見つかりません',
    noFilesInProject: 'プロジェクトにファイルがありません',
    tryDifferentTerm: '別の語句で検索してください',
    // The brackets are full-width characters, which is why no space precedes them; 12 gives
    // "検索結果（12）".
    searchResults: ({ count }) => `検索結果（${count}）`,
    projectRoot: 'プロジェクトのルート',
    stagedChanges: ({ count }) => `ステージ済みの変更（${count}）`,
    unstagedChanges: ({ count }) => `未ステージの変更（${count}）`,
    // The name is inserted exactly as passed, so any shortening of a long path has to happen
    // before the call.
    loadingFile: ({ fileName }) => `${fileName} を読み込み中...`,
    binaryFile: 'バイナリファイル',
    cannotDisplayBinary: 'バイナリファイルの内容は表示できません',
    previousFile: '前へ',
    nextFile: '次へ',
    // Prints index without adding one. A caller that counts from zero must add it first, or the
    // first of five files would read "0/5".
    pagerPosition: ({ index, count }) => `${index}/${count}`,
    tapImageToZoom: 'タップして拡大',
    diff: '差分',
    file: 'ファイル',
    fileEmpty: 'ファイルは空です',
    folderEmpty: 'フォルダは空です',
    fileKeepsChanging:
      'このファイルは書き込みが続いているため、全体を読み込めません。しばらくしてからもう一度お試しください。',
    noChanges: '表示する変更はありません',
    fileTooLargeInline:
      'このファイルは大きすぎるため、チャット接続では開けません。デスクトップアプリをアップデートするとストリーミングできます。',
    fileStreamRequiresUpdate:
      'このマシンは、チャット接続ではファイルを送れなくなりました。デスクトップアプリをアップデートするとストリーミングできます。',
    fileStreamMediaUnsupported:
      '動画と音声のストリーミングはモバイルアプリでのみ利用できます。モバイルアプリで開くか、デスクトップでダウンロードしてください。',
    openInDefaultApp: '既定のアプリで開く',
    openExternallyHint:
      'Norvo ではこのファイルをプレビューできません。既定のアプリで開くか、フォルダーで表示してください。',
    streamPreparing: 'ストリーミングを準備中…',
    streamCached: 'ローカルキャッシュから再生しています',
    streamCacheLoaded: 'ローカルキャッシュから読み込みました',
    preview: 'プレビュー',
    source: 'ソース',
    markdownSourceFallback: 'この文書は大きすぎて書式付きで表示できないため、ソースを表示しています。',
    emptyFile: '空のファイル',
    streamCachedUnverified: 'ローカルキャッシュを表示しています（サーバーで未検証）',
    // The percent sign is added here and the number is not rounded: 42 gives "ダウンロード中 42%", while
    // 42.318 would show every digit.
    streamDownloading: ({ percent }) => `ダウンロード中 ${percent}%`,
    streamUnavailable:
      '現在、ファイルのストリーミングを利用できません。チャット接続に影響はありません。後でもう一度お試しください。',
    // `place` is followed directly by まで ("up to"), so it has to be a noun phrase naming a
    // position, not a whole sentence.
    previewEndsAt: ({ place }) =>
      `プレビューは ${place} までです。続きを見るには、ファイル自体を開いてください。`,
    fileTooLargeToPreview:
      'このファイルは大きすぎるため、ここではプレビューできません。ダウンロードして開いてください。',
    // Expects the limit itself, not the size of the file, as a bare number of megabytes; the unit
    // is added here. With 50 the sentence says the file exceeds 50 MB.
    fileTooLargeToDownload: ({ limitMb }) =>
      `このファイルは ${limitMb} MB を超えているため、ここではダウンロードできません。保存先のコンピューターで開いてください。`,
    // Differs from the download message above in ruling out preview as well as download on mobile,
    // so the two are not interchangeable even when the limit is equal.
    fileTooLargeForMobile: ({ limitMb }) =>
      `このファイルは ${limitMb} MB を超えているため、モバイルではプレビューもダウンロードもできません。コンピューターで開いてください。`,
    saveToPhotos: '「写真」に保存',
    saveToFiles: '保存/共有…',
    savedToPhotos: '「写真」に保存しました',
    shareFile: '共有…',
    videoPlaybackFailed: 'この動画を再生できませんでした。',
    videoRetry: '再試行',
    videoPlaybackFailedHint: 'ダウンロードすると、このスマートフォンで再生できます。',
  },
  storage: {
    // The corner brackets around `who` are part of the sentence, so pass the bare conversation
    // title. Minutes are printed as given, and 0 reads "0 分".
    desktopClaimDriving: ({ who, minutes }) => `会話「${who}」がデスクトップを操作しています · ${minutes} 分`,
    desktopClaimDrivingApp: ({ who, app }) => `会話「${who}」がバックグラウンドで ${app} を操作しています`,
    desktopClaimStop: '停止',
    // The number tells the user how long the agent stays locked out of the desktop, so it must
    // match the pause that is really applied.
    desktopClaimStopped: ({ seconds }) =>
      `停止しました: エージェントは ${seconds} 秒間デスクトップを操作できません`,
    diskPressureTitleNotice: 'ディスクの空き容量が減っています',
    diskPressureTitleUrgent: 'ディスクの空き容量が不足しています',
    diskPressureTitleCritical: 'ディスクの空き容量がほとんどありません',
    // The disk comes before the amount here, whatever order the caller lists them in, which works
    // because the values are named. `free` needs its own unit: "3 GB" and "D:" give "D: の空き容量は残り 3
    // GB です".
    diskPressureBody: ({ free, disk }) =>
      `${disk} の空き容量は残り ${free} です。エージェント、ビルド、アップデートが失敗しないよう、今すぐ整理してください。`,
    diskPressureVolumes: '確認したボリューム',
    diskPressureAskAi: 'AI に整理を手伝ってもらう',
    diskPressureOpenStorage: 'ストレージの設定',
    diskPressureDismiss: '後で',
    diskPressureRequestSent: 'Wobba に整理を依頼しました',
    diskPressureRequestFailed: '整理の依頼を送信できませんでした',
    diskPressureRequestNotTaken:
      'コンピューターがメッセージを受け取りませんでした。しばらくしてから、もう一度お試しください。',
    diskPressureSimulated: 'シミュレーション（開発用）',
    diskSoftBlockTitle: 'ディスクの空き容量がほとんどありません',
    // Ends in a question that the two labels after it answer, clean up first or continue anyway,
    // so the three texts have to change together.
    diskSoftBlockBody: ({ free, disk }) =>
      `${disk} の空き容量は残り ${free} です。新しいタスクはファイルの書き込み中に失敗する可能性があります。先に整理しますか？`,
    diskSoftBlockCleanFirst: '先に整理する',
    diskSoftBlockContinue: 'このまま続ける',
    screenTitle: 'ストレージ',
    readError: '使用容量を読み取れませんでした。もう一度お試しください。',
    cleanupTitle: '再生成できるデータを整理',
    // Spells out what is deleted and what is never touched. Anyone widening the cleanup has to
    // revise this promise too, since users agree on the strength of it. `size` carries its own
    // unit.
    cleanupPrompt: ({ size }) =>
      `バックグラウンド実行とプラグイン診断のログ、約 ${size} を削除します。会話、メモリ、データベース、認証情報、インストール済みのプラグインと構成、ワークスペース、ユーザーのファイルが削除されることはありません。`,
    cleanupAction: '安全に整理',
    cleanupComplete: '整理が完了しました',
    // Deleted bytes and the observed gain in free space are reported separately because they can
    // differ. The first, second and last values need units, while `failures` is a bare count
    // followed by 件.
    cleanupResult: ({ deleted, observed, failures, free }) =>
      `${deleted} を削除しました。空き容量の増加は ${observed}、失敗は ${failures} 件です。空き容量: ${free}。`,
    cleanupError: '整理に失敗しました',
    runtimeBudget: '実行データの容量上限',
    freeSpace: '空き容量',
    managedData: '管理対象の再生成できるデータ',
    plannedCleanup: '整理の予定',
    totalBudget: 'キャッシュ全体の上限',
    lowDisk:
      'ディスクの空き容量が不足しています。Norvo が自動で削除するのは、管理対象で再生成できるログだけです。',
    categories: 'カテゴリ',
    categoryRuns: 'バックグラウンド実行のログ',
    categoryRunsDescription:
      '実行中または最近完了したバックグラウンド実行のツール出力です。実行中のものと未読のものは保護されます。',
    categoryPluginLogs: 'プラグイン診断のログ',
    categoryPluginLogsDescription:
      'ホストが記録した、再生成できるプラグインの出力です。最長 7 日間保持されます。',
    categoryOther: 'その他の管理対象ログ',
    categoryOtherDescription: 'Norvo が管理する、再生成できる診断データです。',
    // Marks the category as protected by suffixing its name; pass the name already translated.
    protectedCategory: ({ name }) => `${name}（保護）`,
    // The cleanable share is shown inside the total, not added to it: "120 MB" and "80 MB" give
    // "120 MB（整理可能 80 MB）".
    categorySize: ({ total, cleanable }) => `${total}（整理可能 ${cleanable}）`,
    // Counts items left out of cleanup because they could not be checked, so it should not be
    // added to the failures in the result message.
    warningSummary: ({ count }) =>
      `${count} 件のストレージ項目は安全に確認できなかったため、整理の対象から除外しました。`,
    protected: '保護',
    cleanable: '整理可能',
    processing: '処理中…',
    previewThenClean: '内容を確認して安全に整理',
    legacyTitle: '移行済みの古いデータ',
    legacyDescription:
      '移行の完了後に残った古いコピーです。新しい会話データベースに履歴があることを Norvo が再確認できた項目だけを削除します。',
    legacyNone: '移行で残ったデータはなく、削除できるものもありません。',
    legacyTotal: 'ディスク上の古いデータ',
    legacyReclaimable: '重複を確認済み',
    // These copies were kept because their history was not found elsewhere, which is a different
    // reason from a failed deletion.
    legacyProtected: ({ count }) => `${count} 件を保持しました。履歴がほかの場所に見つかりませんでした。`,
    categoryLegacyTranscripts: '旧形式の会話記録',
    categoryLegacyTranscriptsDescription:
      '以前の形式の、会話ごとの JSONL 記録です。新しいデータベースに同等以上の履歴がある会話の分だけを削除します。',
    categoryLegacyRuntimeStore: '古い会話データベース',
    categoryLegacyRuntimeStoreDescription:
      '以前の実行データの保存先、sessions.db です。すべての行がメインのデータベースにある場合だけ削除します。',
    legacyAction: '確認済みのデータを削除',
    legacyConfirmTitle: '移行済みの古いデータを削除',
    // Unlike the log cleanup prompt, this one warns that the data cannot be regenerated, so the
    // two confirmations must not be swapped.
    legacyConfirmPrompt: ({ size }) =>
      `古いコピー、約 ${size} を削除します。このデータは再生成できないため、現在の保存先で履歴を再確認できた項目だけを削除し、確認できないものは保持します。`,
    legacyComplete: '削除が完了しました',
    // One number covers both kept and failed items here, whereas the log cleanup result counts
    // failures alone. The caller has to add the two before passing it.
    legacyResult: ({ deleted, observed, failures }) =>
      `${deleted} を削除しました。空き容量の増加は ${observed}、保持または失敗は ${failures} 件です。`,
    legacyError: '削除に失敗しました',
    deviceSectionTitle: 'このデバイス',
    // Heads the section for a connected computer, in contrast to the fixed "this device" title
    // above it.
    machineSectionTitle: ({ name }) => `コンピューター: ${name}`,
    deviceScanning: 'このデバイスを確認中…',
    deviceCacheTotal: 'キャッシュ',
    deviceCacheHint:
      'キャッシュを消去しても影響はありません。画像とファイルは必要になったときに再度ダウンロードされます。',
    deviceBucketSessionFiles: '会話のファイル',
    deviceBucketImages: '画像',
    deviceBucketTemp: '一時ファイル',
    deviceBucketOther: 'その他（システム管理）',
    deviceClearAction: 'キャッシュを消去',
    deviceClearConfirmTitle: 'キャッシュを消去しますか？',
    // Covers only this device's cache and says that conversations, settings and sign-in state
    // survive, so clearing must leave those alone.
    deviceClearConfirmPrompt: ({ size }) =>
      `このデバイスから、キャッシュされた画像、会話のファイル、一時ファイル、約 ${size} を削除します。会話、設定、サインインの状態は保持されます。`,
    // `freed` is text with its unit, such as "35 MB".
    deviceClearResult: ({ freed }) => `${freed} を解放しました。`,
    noComputer:
      'コンピューターがまだ接続されていません。コンピューターで Norvo を実行すると、そのストレージがここに表示されます。',
    deviceClearConfirmAction: '消去',
    deviceClearError: 'キャッシュを消去できませんでした',
  },
  directoryPicker: {
    title: '作業ディレクトリを選択',
    loadFailed: 'ディレクトリを読み込めませんでした',
    currentDirectory: '現在のディレクトリ',
    newSubdirectory: '新しいサブディレクトリ',
    namePlaceholder: '例: my-project',
    browse: 'ディレクトリを参照',
    parentDirectory: '親ディレクトリ',
    noSubdirectories: 'このディレクトリにサブディレクトリはありません',
    useCurrent: '現在のディレクトリを使用',
  },
};
