import { PRODUCT_NAME } from '@/config/branding';
import type { shell as english } from '../en/shell';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { Translation } from '../textTable';

export const shell: Translation<typeof english> = {
  startupDiagnostic: {
    startFailed: ({ error }) => `앱이 완전히 시작되지 않았습니다: ${error}`,
    daemonFailedTitle: '로컬 백그라운드 서비스를 시작하지 못했습니다',
    daemonKindBinaryNotFound:
      '서비스의 프로그램 파일을 찾을 수 없습니다. 앱을 다시 설치하면 대부분 해결됩니다.',
    daemonKindSpawnFailed:
      '운영 체제가 로컬 백그라운드 프로세스의 시작을 거부했습니다. 권한과 백신 프로그램을 확인하세요.',
    daemonKindSocketTimeout: '서비스는 시작되었지만 IPC 채널이 제때 응답하지 않았습니다.',
    daemonKindTimeout: '로컬 백그라운드 서비스에 연결하는 데 예상보다 오래 걸리고 있습니다.',
    daemonLogPathLabel: ({ path }) => `로그 파일: ${path}`,
    daemonRetryButton: '로컬 서비스 다시 시작',
    daemonRetryingButton: '다시 시작하는 중…',
    proxyRefusedTitle: '시스템 프록시를 통한 연결에 실패했습니다',
    proxyRefusedHint: ({ server }) =>
      `로컬 프록시를 통해 ${server}에 연결하지 못했습니다. 시스템 프록시가 켜진 채로 프록시나 VPN 앱이 종료되었을 수 있습니다. 앱을 다시 열거나 시스템 프록시를 끈 뒤 다시 시도하세요.`,
    serverUnreachableTitle: ({ server }) => `대상 서버 ${server}에 연결할 수 없습니다`,
    serverTimeoutHint: ({ server }) =>
      `${server} 연결 시간이 초과되었습니다. 네트워크나 프록시를 확인하거나 서비스 리전을 전환하세요.`,
    serverNetworkHint: ({ server }) =>
      `${server}에 네트워크로 연결하지 못했습니다. 인터넷 연결이나 프록시를 확인하거나 서비스 리전을 전환하세요.`,
    checkNetworkHint: '인터넷 연결이나 프록시를 확인하세요.',
    targetServerLabel: ({ server }) => `대상 서버: ${server}`,
    retryAction: '다시 시도',
    switchToGlobal: `Global (${GLOBAL_CLOUD_HOST})로 전환`,
    switchToCn: `중국 본토 (${CN_CLOUD_HOST})로 전환`,
    rawErrorLabel: '기술 세부 정보',
  },
  foreignDaemon: {
    title: '사용 중인 백그라운드 서비스가 이 앱의 것이 아닙니다',
    body: '이 앱 밖에서 시작된 다른 Norvo 백그라운드 프로세스가 이 창을 처리하고 있어, 기본 제공 플러그인과 수정 사항이 이 버전과 다를 수 있습니다.',
    pid: '프로세스',
    exe: '경로',
    version: '버전',
    expectedExe: '예상 경로',
    restart: '이 앱의 백그라운드 서비스로 다시 시작',
    restarting: '다시 시작하는 중…',
    restartFailed: '백그라운드 서비스를 다시 시작하지 못했습니다',
    reasonExe: '다른 프로그램 파일',
    reasonCommit: '다른 빌드',
    reasonPlugins: '기본 제공 플러그인 누락',
    restartNote:
      '해당 프로세스가 중지됩니다. 직접 만든 launchd/systemd/스크립트로 시작한 경우 그 작업이 프로세스를 다시 시작할 수 있습니다.',
  },
  updateBanner: {
    updateAvailable: '업데이트 있음',
    pressToApply: '눌러서 업데이트를 적용하세요.',
    whatsNew: '새로운 기능',
    seeLatest: '최신 업데이트와 개선 사항 보기',
    nativeUpdateAvailable: '앱 업데이트 있음',
    tapToUpdateAppStore: '탭하여 App Store에서 업데이트하세요.',
    tapToUpdatePlayStore: '탭하여 Play Store에서 업데이트하세요.',
    desktopUpdateAvailable: '데스크톱 업데이트 있음',
    desktopUpdateSubtitle: ({ version }) =>
      version
        ? `버전 ${version}을(를) 설치할 준비가 되었습니다`
        : '새 데스크톱 버전을 설치할 준비가 되었습니다',
    downloadingGeneric: '업데이트 다운로드 중...',
    downloading: ({ progress }) => `다운로드 중... ${progress}%`,
    readyToRestart: '다운로드가 끝났습니다. 다시 시작하면 설치됩니다.',
    confirmUpdate: '설치',
    restartNow: '지금 재시작',
    forceNativeTitle: '업데이트 필요',
    forceNativeBody: ({ version }) =>
      `이 버전은 더 이상 지원되지 않습니다. 계속하려면 ${version ? `버전 ${version} 이상을 설치하세요` : '업데이트하세요'}.`,
    forceNativeAction: '지금 업데이트',
    forceOtaTitle: '중요 업데이트 준비됨',
    forceOtaBody: '중요 업데이트가 다운로드되었습니다. 계속하려면 재시작하여 적용하세요.',
    forceOtaAction: '지금 재시작',
    forceOtaDownloading: '중요 업데이트 다운로드 중…',
    forceRetry: '다시 시도',
    desktopInstallBlockedTitle: `업데이트하려면 ${PRODUCT_NAME}를 '응용 프로그램'으로 옮기세요`,
    desktopInstallBlockedBody: `${PRODUCT_NAME}가 스스로 업데이트할 수 없는 위치에서 실행 중입니다. ${PRODUCT_NAME}를 종료하고 '응용 프로그램' 폴더로 드래그한 뒤 거기서 여세요.`,
    desktopInstallDetails: '세부 정보',
    desktopInstallReasonMountedVolume: '마운트된 디스크 이미지(DMG)에서 실행 중',
    desktopInstallReasonAppTranslocation: 'macOS가 지정한 임시 위치에서 실행 중(App Translocation)',
    desktopInstallReasonReadOnlyVolume: '읽기 전용 볼륨에서 실행 중',
    desktopInstallReasonExternalVolume: '외장 드라이브에서 실행 중',
    desktopInstallReasonNotWritable: `${PRODUCT_NAME}가 있는 폴더에 쓸 수 없음`,
    desktopRemoteUpgradeBlocked: `원격으로 업그레이드할 수 없습니다: 해당 기기에서 ${PRODUCT_NAME}를 '응용 프로그램'으로 옮긴 뒤 다시 여세요`,
    desktopUpdateNotApplied: '업데이트가 적용되지 않았습니다',
    desktopUpdateNotAppliedBody: ({ expected, actual }) =>
      `${expected}(으)로 업데이트를 시도했지만 재시작 후에도 ${actual}입니다.`,
    desktopUpdateNotAppliedReason: ({ reason }) => `원인: ${reason}`,
    desktopUpdateRetry: '다시 시도',
  },
  changelog: {
    version: ({ version }) => `버전 ${version}`,
    noEntriesAvailable: '아직 변경 로그가 없습니다',
  },
  commandPalette: {
    placeholder: '명령어를 입력하거나 검색...',
    newSession: '새 세션',
    newSessionHint: '새 채팅 세션 시작',
    sessions: '세션',
    allSessions: '모든 세션 보기',
    allSessionsHint: '채팅 기록 둘러보기',
    settingsHint: '환경설정 구성',
    navigation: '탐색',
    accountHint: '계정 관리',
    connectDevice: '기기 연결',
    connectDeviceHint: '웹을 통해 새 기기 연결',
    switchSession: '세션으로 전환',
    recentSessions: '최근 세션',
    signOutHint: '계정에서 로그아웃',
    system: '시스템',
    developerMenu: '개발자 메뉴',
    developerHint: '개발자 도구 열기',
    developer: '개발자',
    sessionName: ({ id }) => `세션 ${id}`,
    general: '일반',
    results: '결과',
  },
  shortcuts: {
    screenTitle: '키보드 단축키',
    entrySubtitle: '키보드 단축키 보기 및 사용자 지정',
    footer: '일부 단축키는 켜거나 끌 수 있습니다. Windows와 Linux에서는 ⌘가 Ctrl로 표시됩니다.',
    unavailableTitle: '이 기기에는 키보드 단축키가 없습니다',
    unavailableFooter: '키보드 단축키는 웹과 데스크톱 앱에서 사용할 수 있습니다.',
    categories: { composer: '입력창', session: '세션', navigation: '탐색' },
    items: {
      enterToSend: {
        title: '메시지 보내기',
        description: 'Enter를 눌러 보냅니다. 꺼져 있으면 Enter는 줄을 바꾸고 ⌘+Enter가 메시지를 보냅니다.',
      },
      steerSend: {
        title: '진행 중인 작업에 바로 전달',
        description:
          '입력창의 내용을 먼저 보냅니다. 입력창이 비어 있으면 대기 중인 메시지를 순서대로 보냅니다.',
      },
      cyclePermissionMode: {
        title: '권한 모드 전환',
        description: '입력창을 벗어나지 않고 권한 모드(기본, 계획, 편집 허용 등)를 차례로 바꿉니다.',
      },
      abortTurn: { title: '에이전트 중지', description: '진행 중인 작업을 중단합니다.' },
      commandPalette: { title: '명령 팔레트', description: '빠른 명령 팔레트를 엽니다.' },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }) => `계정: ${name}` },
  review: {
    enjoyingApp: '앱이 마음에 드시나요?',
    feedbackPrompt: '여러분의 의견을 듣고 싶어요!',
    yesILoveIt: '네, 정말 좋아요!',
    notReally: '별로예요',
  },
  demo: {
    banner: '데모 모드 - 로그인하여 모든 기능을 사용하세요',
    subtitle: 'AI 에이전트 데모',
    emptyDescription: '메시지를 보내 Norvo가 어떻게 작동하는지 확인하세요',
    inputPlaceholder: '무엇이든 물어보세요...',
    modeLabel: '데모',
  },
};
