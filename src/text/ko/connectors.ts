import type { connectors as english } from '../en/connectors';
import type { Translation } from '../textTable';

/** How an agent has the user choose where a new connector is mounted. */
const CHOOSE_MOUNT = [
  '수신이 시작되면 대화에 배정해야 합니다. 배정되지 않은 커넥터는 메시지를 거부하기 때문입니다. 다만 어디에 배정할지는 제가 정합니다.',
  '이 요청에서 이미 말했다면 그대로 하고, 아니면 선택 카드(도구 `decision`, mode: choice)로 한 번만 물어봐 주세요. 선택지는 다음 순서로 보여 주세요:',
  '1) “이 커넥터 전용 새 Wobba (권장)” → `norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>`;',
  '2) “이 대화” → `norvo-host-cli inbox bind <sourceId>`;',
  '3) “다른 대화” → 어느 대화인지 물어본 뒤 `norvo-host-cli inbox bind <sourceId> <sessionId>`.',
  '저 대신 선택하지 말고, 다른 대화를 임의로 나열하거나 고르지 마세요.',
].join(' ');

export const connectors: Translation<typeof english> = {
  connectors: {
    title: '커넥터',
    tabConnectors: '커넥터',
    tabMounted: '배정됨',
    recommended: '추천',
    connectedHeader: ({ count }) => `연결됨 · ${count}`,
    allAvailable: '모든 커넥터',
    searchPlaceholder: '커넥터 검색',
    noMatch: '일치하는 커넥터가 없습니다',
    empty: '아직 연결할 항목이 없습니다',
    categoryAll: '전체',
    catIphone: 'iPhone',
    catProductivity: '생산성',
    catCommunication: '메신저',
    catData: '데이터',
    catDev: '개발',
    catLife: '일상',
    catOther: '기타',
    abilityUse: '사용 가능',
    abilityReceive: '메시지 수신',
    stateAttention: '확인 필요',
    statePaused: '일시 중지됨',
    stateConnected: '연결됨',
    stateAvailable: '연결 안 됨',
    stateComingSoon: '출시 예정',
    stateUnavailable: '이 기기에서 사용할 수 없음',
    allowed: '허용됨',
    stateNotAllowed: '허용되지 않음',
    stateDenied: '거부됨',
    openSettings: '설정 열기',
    unverified: '확인되지 않음',
    connect: '연결',
    advanced: '고급 설정',
    directoryNote: '공개 디렉터리에서 가져온 항목입니다. Norvo에서 아직 테스트하지 않았습니다.',
    directoryConnectPrompt: 'Wobba와 함께 연결',
    extensionsHint: '메신저 플랫폼과 MCP 서비스는 이제 커넥터에 있습니다.',
    typeLabel: ({ platform }) => `${platform} 커넥터`,
    iphoneFooter:
      '권한은 언제든지 휴대폰 설정에서 취소할 수 있습니다. Wobba는 요청할 때만 읽고, 쓰기 전에는 먼저 묻습니다.',
    usableTitle: 'Wobba가 할 수 있는 일:',
    usableFooter: '조회는 바로 실행됩니다. 데이터를 추가하거나 변경하는 작업은 대화의 권한 모드를 따릅니다.',
    iphoneNeedsPhone: 'iPhone에서 Norvo를 열어 관리하세요. 시스템 권한은 iPhone에서만 요청할 수 있습니다.',
    calendarName: '캘린더',
    calendarDesc: '일정 보기 및 추가',
    remindersName: '미리 알림',
    remindersDesc: '미리 알림 보기, 추가, 완료',
    contactsName: '연락처',
    contactsDesc: '사람 찾기',
    locationName: '위치',
    locationDesc: '물어볼 때 현재 위치 확인',
    alarmsName: '알람',
    alarmsDesc: '알람과 타이머 만들기, 보기, 취소',
    homeName: '홈',
    homeDesc: '조명과 플러그 확인 및 제어',
    healthName: 'Apple 건강',
    healthDesc: 'Apple 건강에서 걸음 수와 수면 읽기 (쓰지 않음)',
    toolCalendarRead: '일정 보기',
    toolCalendarWrite: '일정 추가',
    toolRemindersRead: '미리 알림 보기',
    toolRemindersCreate: '미리 알림 추가',
    toolRemindersComplete: '미리 알림 완료',
    toolContactsSearch: '연락처 검색',
    toolLocationCurrent: '현재 위치 확인 (앱이 열려 있을 때만)',
    toolAlarmsList: 'Norvo가 설정한 알람과 타이머 보기',
    toolAlarmsSet: '알람 또는 타이머 만들기',
    toolAlarmsCancel: '알람 또는 타이머 취소',
    toolHomeList: '홈 액세서리와 상태 보기',
    toolHomeSet: '조명과 플러그를 켜고 끄거나 밝기 조절 (잠금장치와 문은 제외)',
    toolHealthSteps: '걸음 수 읽기',
    toolHealthSleep: '수면 읽기',
    healthAskedByAgent: '에이전트가 질문에 답하려면 Apple 건강 데이터를 읽어야 합니다.',
    healthSheetBody:
      'Norvo는 에이전트에게 물어본 질문에 답할 때만 걸음 수와 수면을 읽습니다. Apple 건강에 아무것도 쓰지 않으며 광고용으로 보내지 않습니다.',
    healthSheetReads: '읽는 항목: 걸음 수, 수면',
    healthSheetDetail:
      '데이터는 내 컴퓨터의 에이전트에게만 전달되며 Norvo 서버는 수집하지 않습니다. 요청할 때만 읽고 백그라운드에서는 읽지 않습니다.',
    healthSheetStatus: '상태',
    healthStateAsked: '접근 권한을 요청했습니다. 항목별 설정은 iPhone에서 바꿀 수 있습니다.',
    healthManageHint:
      'iOS 설정 > 개인정보 보호 및 보안 > 건강 > Norvo에서 걸음 수와 수면을 켜거나 끌 수 있습니다.',
    healthStateUnavailable: '이 기기에서는 Apple 건강을 사용할 수 없습니다.',
    healthStateNotAsked: '승인되지 않음',
    healthNotNow: '나중에',
    healthAuthorize: '승인',
    healthManage: '관리',
  },
  inbox: {
    headerSourcesTitle: '배정된 커넥터',
    headerMountAction: '커넥터 배정…',
    headerSourcesEmpty: '이 대화에 배정된 커넥터가 없습니다',
    emptyTitle: '받은 항목이 없습니다',
    emptyDescription: '친구와 연결하여 대화를 공유해 보세요.',
    updates: '업데이트',
    roomsTab: '배정된 대화',
    sourceSessionLink: '대화에 배정됨 →',
    sourceUnbind: '이 대화에서 배정 해제',
    sourceUnbindConfirmTitle: ({ name }) => `“${name}” 배정을 해제하시겠습니까?`,
    sourceUnbindConfirmBody:
      '이 대화는 더 이상 이 커넥터의 메시지를 받지 않습니다. 커넥터는 계속 수신 대기하지만, 대화에 다시 배정될 때까지 새 메시지를 거부합니다.',
    sourceUnbindAction: '배정 해제',
    mountPickerTitle: '이 대화에 커넥터 배정',
    mountPickerEmpty: '배정할 커넥터가 없습니다. 먼저 커넥터 페이지에서 추가하세요.',
    mountPickerUnmountedGroup: '배정 가능',
    mountPickerMountedElsewhereGroup: '다른 대화에 배정됨: 선택하면 옮겨집니다',
    mountPickerBoundHint: ({ session }) => `“${session}”에 배정됨`,
    mountConfirmTitle: ({ name }) => `“${name}”을(를) 이 대화에 배정하시겠습니까?`,
    mountConfirmBody: '커넥터의 메시지가 이 대화에 도착하며 에이전트가 자동으로 시작됩니다.',
    mountConfirmMoveWarn: ({ name, session }) =>
      `“${name}”은(는) 현재 “${session}”에 배정되어 있습니다. 그 대화는 이 커넥터의 새 메시지를 더 이상 받지 않습니다.`,
    mountConfirmPermissionWarn:
      '⚠️ 이 대화는 넓은 권한으로 실행됩니다. 신뢰할 수 없는 외부 메시지가 명령을 실행할 수 있는 에이전트를 움직이게 됩니다. 먼저 권한을 줄이는 것이 좋습니다.',
    mountAction: '배정',
    mountFailed: '커넥터를 배정하지 못했습니다',
    stillMounted: ({ name }) => `“${name}”의 메시지가 계속 이 대화에 도착합니다. 다시 시도하세요.`,
    mountDone: ({ name }) => `“${name}”이(가) 배정되었습니다. 이제 메시지가 이 대화에 도착합니다.`,
    seeAll: '모두 보기',
    sourcesTitle: '메시지 소스',
    manageSources: '메시지 소스 관리',
    sourcesSubtitleSimple:
      '연결은 각 커넥터 플러그인이 직접 관리합니다. 봇에게 온 다이렉트 메시지와 멘션은 커넥터가 배정된 대화에 바로 도착하며, 그룹마다 그 아래에 전용 스레드가 계속 유지됩니다.',
    availableSources: '메시지 소스',
    customSources: '연결된 기타 소스',
    subscriptionsEmpty: '아직 사용자 지정 구독이 없습니다',
    addSubscription: '사용자 지정 구독 추가',
    mountedEmpty: '아직 배정된 커넥터가 없습니다',
    mountedEmptyHint:
      '커넥터는 배정된 대화에만 메시지를 전달하며, 그전까지는 들어오는 메시지를 거부합니다. 대화의 커넥터 메뉴에서 배정하거나, 에이전트가 설정하면서 배정하게 하세요.',
    mountedSummary: ({ count, platforms }) => `커넥터 ${count}개 · ${platforms}`,
    mountedSummaryCount: ({ count }) => `커넥터 ${count}개`,
    mountedExpand: '펼치기',
    mountedCollapse: '접기',
    unmountAllConfirmTitle: ({ source }) => `이 대화에서 “${source}” 배정을 해제하시겠습니까?`,
    unmountManyConfirmTitle: ({ count, conversation }) =>
      `“${conversation}”에서 커넥터 ${count}개의 배정을 해제하시겠습니까?`,
    unmountAllConfirmBody:
      '대화와 기록은 그대로 남습니다. 커넥터는 계속 수신 대기하지만, 다시 배정될 때까지 새 메시지를 거부합니다.',
    unmountAllAction: '모두 배정 해제',
    detailStatusTitle: '상태',
    detailReception: '수신',
    detailStopReceiving: '수신 중지',
    detailMountTitle: '배정된 대화',
    detailMountFooter: '메시지는 이 커넥터가 배정된 대화에만 도착합니다. 배정된 대화가 없으면 거부됩니다.',
    detailMountedOn: '대화',
    detailOpenConversation: '열기',
    detailUnmountedHint: '배정되지 않음: 들어오는 메시지가 거부됩니다',
    detailGroupTitle: '그룹 메시지',
    detailGroupReceive: '수신 범위',
    detailPermissionTitle: '권한',
    detailPermissionMode: '권한 모드',
    detailPermissionFooter:
      '에이전트가 이 메시지로 할 수 있는 일은 대화의 권한 모드에 따라 달라집니다. 대화에서 변경하세요.',
    detailManageTitle: '관리',
    sourceActionResume: '수신 재개',
    sourceActionDiagnose: '에이전트에게 묻기',
    sourceActionMount: '배정…',
    sourceActionConnect: '연결',
    sourceActionOpen: '대화 열기',
    groupAllTitle: '모든 메시지',
    groupAllOn: '켜짐',
    groupAllOff: '@멘션과 DM만',
    groupAllHint:
      '“모든 메시지”를 켜면 작은 모델이 먼저 하나씩 읽습니다. 확인이 필요한 메시지만 에이전트를 깨우고, 유용한 소식은 컨텍스트로 남기며, 잡담은 무시합니다.',
    groupAllPromptTitle: '봇을 @멘션하지 않은 그룹 메시지도 받으시겠습니까?',
    groupAllToday: ({ received, woken, noted }) =>
      `오늘: ${received}개 수신 · ${woken}개가 에이전트를 깨움 · ${noted}개 보관`,
    groupAllNoModel:
      '판단 모델을 사용할 수 없어 그룹에서는 에이전트를 멘션할 때만 답합니다. 설정 › 판단 모델에서 설정하세요.',
    migrateVaultStillLocked: '볼트가 아직 잠겨 있습니다. 터미널에 입력한 암호를 확인하고 다시 시도하세요.',
    migrateNoCredential: '볼트에 이 소스의 봇 자격 증명이 없습니다. 다시 연결한 뒤 대화를 이동하세요.',
    migrateWorkspaceMismatch:
      '이 대화는 별도의 폴더에서 작업하지만 소스의 워크스페이스만 함께 이동합니다. 프로젝트 프롬프트와 비공개 메모리는 남게 됩니다. 소스의 워크스페이스에서 작업하는 대화에 커넥터를 배정하거나, 먼저 그 파일들을 옮기세요.',
    sourceStatusUnmountedShort: '배정되지 않음',
    sourceStatusListening: '수신 대기 중',
    sourceStatusReconnecting: '다시 연결하는 중',
    sourceStatusPaused: '중지됨',
    sourceStatusNotEnabled: '사용 안 함',
    sourceStatusConnecting: '연결 중',
    sourceStatusNotInstalled: '설치되지 않음',
    sourceStatusNotConnected: '로그인되지 않음',
    sourceStatusChecking: '확인 중',
    sourceStatusAwaitingFirstMessage: '수신 대기 중이지만 배정되지 않아 메시지가 거부됩니다',
    sourceNextPollHint: ({ minutes }) =>
      minutes === 0 ? '지금 새 소식을 확인합니다' : `약 ${minutes}분 후 새 소식을 확인합니다`,
    sourceUnboundRejected: ({ count, time }) =>
      `배정되지 않아 메시지 ${count}개가 전달되지 않음 · 마지막 ${time}`,
    sourceActionResumeShort: '재개',
    tabAvailable: '연결 가능',
    tabConnected: '연결됨',
    searchConnectors: '커넥터 검색',
    searchNoMatch: '일치하는 커넥터가 없습니다',
    connectedEmpty: '아직 커넥터가 없습니다. “연결 가능”에서 연결하세요.',
    groupPlatforms: '플랫폼',
    groupOtherSources: '기타 소스',
    connectAction: '연결',
    addCustomOption: '다른 소스',
    addCustomOptionHint: '목록에 없나요? 에이전트가 함께 설정해 드립니다',
    addSourceSimpleHint:
      '커넥터가 활성화되면 에이전트가 어디에 둘지 묻습니다: 새 Wobba, 이 대화, 다른 대화 중에서 고르세요. 나중에 어느 대화에서든 커넥터 메뉴로 옮길 수 있습니다.',
    addSourcePickerTitle: '메신저 플랫폼 선택',
    addSourcePickerHint:
      '플랫폼을 선택하세요. 그러면 에이전트가 컴퓨터의 명령줄 도구에서 이미 관리 중인 봇을 보여 주며, 그중 연결할 봇을 고를 수 있습니다.',
    addAccountOptionHint: ({ label }) => `${label} 추가`,
    addConnectorAccountHint: ({ platform }) => `내 ${platform} 계정 연결`,
    addConnectorBotHint: ({ platform }) => `${platform} 봇 선택 또는 만들기`,
    disconnectConfirmTitle: '수신을 중지하시겠습니까?',
    disconnectConfirmMessage: ({ name }) =>
      `“${name}”에서 더 이상 메시지가 오지 않습니다. 커넥터와 대화, 기록은 그대로 남으며 나중에 재개할 수 있습니다.`,
    disconnect: '연결 해제',
    disconnectFailed: '수신을 중지하지 못했습니다. 새로고침하고 다시 시도하세요.',
    resumeFailed: '수신을 재개하지 못했습니다. 새로고침하고 다시 시도하세요.',
    unmountAllFailed: '배정을 해제하지 못했습니다',
    groupAllFailed: '받을 그룹 메시지를 변경하지 못했습니다',
    connectorRenameTitle: '커넥터 이름 변경',
    connectorRenameMessage: ({ source, externalId }) =>
      `표시 이름을 정하세요. 커넥터 ID(${source})와 봇 ID(${externalId})는 바뀌지 않습니다.`,
    connectorRenamePlaceholder: '커넥터의 표시 이름',
    connectorRenameEmpty: '표시 이름을 비워 둘 수 없습니다.',
    connectorRenameFailed: '커넥터 이름을 변경하지 못했습니다',
    connectorRenameCloudBlockedTitle: '이 커넥터는 다른 머신에 있습니다',
    connectorRenameCloudBlockedBody:
      '사이트 호스트로 옮겨져 그곳에서 수신 대기 중입니다. 그 머신에서 이름을 변경하세요.',
    connectorDeleteConfirmTitle: ({ name }) => `커넥터 프로필 “${name}”을(를) 영구적으로 삭제하시겠습니까?`,
    connectorDeleteConfirmBody: ({ platform, source, externalId, listener, session, credential }) =>
      `플랫폼: ${platform}
커넥터 ID: ${source}
봇 ID: ${externalId}
${listener}
${session}
${credential}

삭제하면 이 머신에서 수신 대기가 중지되고, 대화 배정이 해제되며, 이 커넥터의 자격 증명 참조가 제거됩니다. 대화와 기록은 그대로 남습니다. 함께 쓰거나 복구할 수 있는 자격 증명을 잃지 않도록 볼트의 값도 남겨 둡니다. 제공업체에 있는 봇은 삭제되지 않습니다.`,
    connectorDeleteListenerState: ({ state }) => `이 머신의 수신 상태: ${state}`,
    connectorDeleteSessionBound: ({ session }) => `배정된 대화: ${session} (삭제되지 않음)`,
    connectorDeleteSessionUnbound: '배정된 대화: 없음',
    connectorDeleteCredentialConfigured: '자격 증명: 설정됨 (값은 볼트에 남음)',
    connectorDeleteCredentialMissing: '자격 증명: 설정되지 않음',
    connectorDeleteAction: '커넥터 프로필 삭제',
    connectorDeleteFailed: '커넥터 프로필을 삭제하지 못했습니다',
    connectorDeleteCloudBlockedTitle: '이 커넥터는 다른 머신에 있습니다',
    connectorDeleteCloudBlockedBody: ({ status }) =>
      `사이트 호스트로 옮겨져 그곳에서 수신 대기 중입니다 (${status}). 여기 남아 있는 프로필을 제거하지 말고 그 머신에서 삭제하세요.`,
    connectorDeleteDoneTitle: '커넥터 프로필이 삭제되었습니다',
    connectorDeleteDoneBody: ({ platform, externalId }) =>
      `이 머신의 프로필은 삭제되었지만 ${platform}의 봇은 남아 있습니다 (외부 ID: ${externalId}). 에이전트가 바로 이 봇을 확인하고 중지나 삭제를 돕게 하시겠습니까? 보내기 전에 작업 내용을 볼 수 있습니다.`,
    connectorDeleteBotCleanupAction: '에이전트에게 맡기기',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({ templateId, pluginId, skill }) =>
      [
        `템플릿 “${templateId}”(템플릿 소유자: ${pluginId})의 봇 커넥터를 추가해 주세요.`,
        `먼저 공통 스킬 norvo-inbox를 활성화하고, 이어서 플랫폼 스킬 ${skill}을(를) 활성화하세요.`,
        '로컬에 로그인된 플랫폼 명령줄 도구가 관리하는 모든 사용자나 프로필과 모든 봇을 읽기 전용으로 나열하고, 봇마다 이름과 변하지 않는 외부 ID를 함께 보여 주세요. 그중 하나는 제가 고르겠습니다. 첫 번째 봇이나 현재 봇을 기본으로 쓰지 마세요. 새 봇을 만들기 전에는 제게 확인을 받으세요.',
        '고른 봇의 전체 자격 증명 묶음은 플랫폼 스킬의 비공개 가져오기 도구로만, 이 인스턴스의 볼트 키 아래에 저장하세요. 자격 증명을 직접 읽거나 나누지 말고, 평문이 채팅, 명령 인수, 로그, 일반 도구 출력에 나타나지 않게 하세요.',
        `그런 다음 \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`으로 인스턴스를 만들거나 기존 것을 다시 사용하고, \`norvo-host-cli inbox status\`로 바로 이 소스 ID가 수신 중인지 확인하세요.`,
        CHOOSE_MOUNT,
        '`norvo-host-cli inbox rooms <sourceId>`로 bound=true인지 확인하세요.',
        '마지막으로 어디에 배정되었는지 쉬운 말로 알려 주세요: 제가 직접 보낸 다이렉트 메시지는 그 대화에 도착하고, 각 그룹과 다른 사람의 다이렉트 메시지는 그 아래에 각각 계속 유지되는 스레드를 갖습니다. 나중에 옮기려면 다른 대화의 커넥터 메뉴에서 배정하면 되고, 여기서는 자동으로 배정이 해제됩니다.',
      ].join(' '),

    addSourceAgentPrompt: [
      '새 메시지 소스를 연결해 주세요.',
      '먼저 계정용으로 설정된 커넥터 템플릿이 있는지 찾아보세요. 있으면 이 순서로 진행하세요: 플랫폼 스킬이 인스턴스를 나열 → 제가 하나를 선택 → 자격 증명을 비공개로 가져옴 → 커넥터 인스턴스를 만들고 거기서 멈춤.',
      CHOOSE_MOUNT,
      '템플릿이 있는데 정적 소스를 만들지 마세요. 프로토콜을 지원하는 템플릿이 없을 때만 가벼운 자체 소스를 검토하세요.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }) =>
      [
        `기존 메시지 소스 “${name}”(플러그인 ID: ${id}, 정확한 소스 ID: ${sourceId})을(를) 진단해 주세요.`,
        `먼저 ${skill} 스킬을 활성화하세요. 봇을 새로 만들지 말고, 템플릿 ID를 인스턴스 ID로 착각하지 말고, 설치된 플러그인 파일은 건드리지 마세요.`,
        '바로 이 소스와 `norvo-host-cli inbox status`를 살펴보세요. 되살려야 하면 이 소스 ID에 대해서만 `norvo-host-cli inbox resume`을 실행하고, 최종적으로 수신 중인지 확인하세요.',
      ].join(' '),

    /** `nameInCommand` is the name as a shell takes it between double quotes. */
    mountAskAgentPrompt: ({ name, nameInCommand, sourceId }) =>
      [
        `커넥터 “${name}”이(가) 아직 어느 대화에도 배정되지 않아 메시지가 거부되고 있습니다.`,
        'norvo-inbox 스킬을 활성화한 다음, 어디에 배정할지 선택 카드(도구 `decision`, mode: choice)로 물어봐 주세요. 선택지는 다음 순서로 보여 주세요:',
        `1) “이 커넥터 전용 새 Wobba (권장)” → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) “이 대화” → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) “다른 대화” → 어느 대화인지 물어본 뒤 \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        '저 대신 선택하지 마세요.',
        `그다음 \`norvo-host-cli inbox rooms ${sourceId}\`로 bound=true인지 확인하고, 어디에 배정되었고 메시지가 어떻게 도착하는지 한 문장으로 알려 주세요.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({ platform, source, externalId, displayName }) =>
      [
        '커넥터의 로컬 프로필만 삭제했습니다. 이제 제공업체에 있는 봇을 내릴지, 아니면 영구적으로 삭제할지 판단해 주세요.',
        `플랫폼: ${platform}, 이전 커넥터 ID: ${source}, 봇의 변하지 않는 외부 ID: ${externalId}, 표시 이름: ${displayName}.`,
        `norvo-inbox 스킬과 플랫폼 스킬 ${platform}을(를) 활성화하세요.`,
        '플랫폼의 봇을 읽기 전용으로 다시 나열하고 바로 이 외부 ID와 일치하는 봇을 찾으세요. 현재 봇, 기본 봇, 첫 번째 봇을 대신 쓰지 말고, 자격 증명을 읽거나 표시하지 마세요.',
        '플랫폼에서 봇을 중지, 게시 취소 또는 삭제할 수 있는지, 각각 어떤 의미인지 설명해 주세요. 선택은 제가 하며, 제공업체에서 무언가를 바꾸기 전에 한 번 더 확인을 받으세요.',
        '어떤 봇이 바로 이 봇이라고 증명할 수 없으면, 다른 봇을 건드리지 말고 멈춘 뒤 보고하세요.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: '사이트로 이동',
    noSites: '사용 가능한 사이트가 없습니다',
    noSitesHint:
      '커넥터를 24시간 실행하려면 내 사이트 호스트가 필요합니다. 사이트에서 새 사이트를 만들면 Agent가 자동으로 설치되며, 그다음 이 커넥터와 대화를 그곳으로 이동할 수 있습니다.',
    selectHost: '사이트 호스트 선택',
    trustWarning:
      '이동하면 이 대화가 호스트의 파일과 사이트 콘텐츠를 읽고 쓸 수 있습니다. 연결된 모든 그룹과 연락처를 신뢰하는지 확인하세요.',
    deliveryAndBillingHint:
      '수신이 몇 초 동안 멈추지만 플랫폼이 메시지를 보관했다가 나중에 전달합니다. 사이트 요금은 이미 매월 청구되므로 이동에 추가 비용이 들지 않습니다.',
    deliveryGap: '수신이 몇 초 동안 멈추지만 플랫폼이 메시지를 보관했다가 나중에 전달합니다.',
    title: ({ name }) => `“${name}”을(를) 사이트로 이동`,
    summary: ({ count, size }) =>
      `${count}개 메시지(${size})를 이동합니다. 전체 백업은 이 머신에 남아 있으며, 수신만 중지됩니다.`,
    hostCapacity: ({ memory, used, capacity }) => `${memory} GiB · 커넥터 대화 ${used}/${capacity}개`,
    capacityWarning: ({ memory, capacity, used }) =>
      `이 호스트(${memory} GiB RAM)는 최대 ${capacity}개의 커넥터 대화에 권장되며, 현재 ${used}개를 호스팅하고 있습니다. 더 추가하면 응답이 느려질 수 있습니다.`,
  },
};
