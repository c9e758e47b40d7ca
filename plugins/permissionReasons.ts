/** Why the app wants a permission, in the words that iOS shows when it asks the user. */
import { type ConfigPlugin, IOSConfig, withInfoPlist, withXcodeProject } from 'expo/config-plugins';
import { type LanguageCode, SUPPORTED_LANGUAGE_CODES } from '../src/text/languageCodes';

/**
 * These keys decide which permissions exist for the rest of the file. The names are written
 * unchanged into the app's Info.plist, where iOS looks them up, so each must be spelled exactly as
 * iOS expects. A key added here needs a text in every other language too, or `PERMISSION_REASONS`
 * no longer compiles. The object has no type annotation on purpose of its keys: declared as a
 * record of strings, its `keyof` would be just `string`, and neither a missing translation nor a
 * misspelled name would be noticed.
 */
const ENGLISH = {
  NSBluetoothAlwaysUsageDescription: 'Bluetooth finds the Norvo boxes near you and sets them up.',
  NSCameraUsageDescription:
    'The camera reads the QR codes that sign in your devices, and takes photos for your messages.',
  NSMicrophoneUsageDescription: 'The microphone is used when you dictate a message or talk to an agent.',
  NSPhotoLibraryUsageDescription: 'The photos that you choose are added to your message.',
  NSPhotoLibraryAddUsageDescription: 'Images that you save are kept among your photos.',
  NSLocalNetworkUsageDescription: 'The app connects to your server, which may be on your local network.',
  NSCalendarsFullAccessUsageDescription: 'Your agents see and add events when you ask them to.',
  NSRemindersFullAccessUsageDescription: 'Your agents see, add and complete reminders when you ask them to.',
  NSContactsUsageDescription: 'Your agents find people among your contacts when you ask them to.',
  NSLocationWhenInUseUsageDescription:
    'Your agents learn where you are when you ask them something about it.',
};

/**
 * Follows the keys of `ENGLISH`, so there is no second list to keep in step. It is used in two
 * places: each language's record must have a text for every one of these names, and the plugin
 * accepts no other names in its list. A misspelled permission in the app's configuration is
 * therefore a type error where types are checked, rather than a key without a text.
 */
export type PermissionReason = keyof typeof ENGLISH;

/** A text must contain no straight double quote, which would end it in the file that iOS reads. */
export const PERMISSION_REASONS: Readonly<Record<LanguageCode, Readonly<Record<PermissionReason, string>>>> =
  {
    en: ENGLISH,
    de: {
      NSBluetoothAlwaysUsageDescription:
        'Über Bluetooth werden Norvo-Boxen in deiner Nähe gefunden und eingerichtet.',
      NSCameraUsageDescription:
        'Die Kamera liest die QR-Codes, mit denen du Geräte anmeldest, und macht Fotos für deine Nachrichten.',
      NSMicrophoneUsageDescription:
        'Das Mikrofon wird benutzt, wenn du eine Nachricht diktierst oder mit einem Agenten sprichst.',
      NSPhotoLibraryUsageDescription: 'Die Fotos, die du auswählst, werden deiner Nachricht hinzugefügt.',
      NSPhotoLibraryAddUsageDescription: 'Bilder, die du sicherst, werden bei deinen Fotos abgelegt.',
      NSLocalNetworkUsageDescription:
        'Die App verbindet sich mit deinem Server, der in deinem lokalen Netzwerk stehen kann.',
      NSCalendarsFullAccessUsageDescription:
        'Deine Agenten sehen Termine und tragen neue ein, wenn du sie darum bittest.',
      NSRemindersFullAccessUsageDescription:
        'Deine Agenten sehen, ergänzen und erledigen Erinnerungen, wenn du sie darum bittest.',
      NSContactsUsageDescription:
        'Deine Agenten finden Personen in deinen Kontakten, wenn du sie darum bittest.',
      NSLocationWhenInUseUsageDescription:
        'Deine Agenten erfahren, wo du bist, wenn du sie etwas dazu fragst.',
    },
    fr: {
      NSBluetoothAlwaysUsageDescription:
        'Le Bluetooth permet de trouver les boîtiers Norvo près de vous et de les configurer.',
      NSCameraUsageDescription:
        'L’appareil photo lit les codes QR qui connectent vos appareils et prend des photos pour vos messages.',
      NSMicrophoneUsageDescription: 'Le microphone sert lorsque vous dictez un message ou parlez à un agent.',
      NSPhotoLibraryUsageDescription: 'Les photos que vous choisissez sont ajoutées à votre message.',
      NSPhotoLibraryAddUsageDescription: 'Les images que vous enregistrez sont conservées parmi vos photos.',
      NSLocalNetworkUsageDescription:
        'L’app se connecte à votre serveur, qui peut se trouver sur votre réseau local.',
      NSCalendarsFullAccessUsageDescription:
        'Vos agents consultent et ajoutent des événements lorsque vous le leur demandez.',
      NSRemindersFullAccessUsageDescription:
        'Vos agents consultent, ajoutent et terminent des rappels lorsque vous le leur demandez.',
      NSContactsUsageDescription:
        'Vos agents cherchent des personnes parmi vos contacts lorsque vous le leur demandez.',
      NSLocationWhenInUseUsageDescription:
        'Vos agents savent où vous êtes lorsque vous leur posez une question à ce sujet.',
    },
    es: {
      NSBluetoothAlwaysUsageDescription:
        'El Bluetooth encuentra las cajas Norvo que tienes cerca y las configura.',
      NSCameraUsageDescription:
        'La cámara lee los códigos QR con los que inicias sesión en tus dispositivos y hace fotos para tus mensajes.',
      NSMicrophoneUsageDescription: 'El micrófono se usa cuando dictas un mensaje o hablas con un agente.',
      NSPhotoLibraryUsageDescription: 'Las fotos que eliges se añaden a tu mensaje.',
      NSPhotoLibraryAddUsageDescription: 'Las imágenes que guardas se conservan entre tus fotos.',
      NSLocalNetworkUsageDescription: 'La app se conecta a tu servidor, que puede estar en tu red local.',
      NSCalendarsFullAccessUsageDescription: 'Tus agentes ven y añaden eventos cuando se lo pides.',
      NSRemindersFullAccessUsageDescription:
        'Tus agentes ven, añaden y completan recordatorios cuando se lo pides.',
      NSContactsUsageDescription: 'Tus agentes buscan personas entre tus contactos cuando se lo pides.',
      NSLocationWhenInUseUsageDescription:
        'Tus agentes saben dónde estás cuando les preguntas algo relacionado con ello.',
    },
    it: {
      NSBluetoothAlwaysUsageDescription: 'Il Bluetooth trova i box Norvo vicino a te e li configura.',
      NSCameraUsageDescription:
        'La fotocamera legge i codici QR con cui accedi sui tuoi dispositivi e scatta foto per i tuoi messaggi.',
      NSMicrophoneUsageDescription: 'Il microfono serve quando detti un messaggio o parli con un agente.',
      NSPhotoLibraryUsageDescription: 'Le foto che scegli vengono aggiunte al tuo messaggio.',
      NSPhotoLibraryAddUsageDescription: 'Le immagini che salvi vengono conservate tra le tue foto.',
      NSLocalNetworkUsageDescription:
        'L’app si collega al tuo server, che può trovarsi nella tua rete locale.',
      NSCalendarsFullAccessUsageDescription: 'I tuoi agenti vedono e aggiungono eventi quando lo chiedi.',
      NSRemindersFullAccessUsageDescription:
        'I tuoi agenti vedono, aggiungono e completano promemoria quando lo chiedi.',
      NSContactsUsageDescription: 'I tuoi agenti cercano persone tra i tuoi contatti quando lo chiedi.',
      NSLocationWhenInUseUsageDescription:
        'I tuoi agenti sanno dove sei quando chiedi loro qualcosa al riguardo.',
    },
    pt: {
      NSBluetoothAlwaysUsageDescription: 'O Bluetooth encontra as caixas Norvo perto de você e as configura.',
      NSCameraUsageDescription:
        'A câmera lê os códigos QR que conectam seus dispositivos e tira fotos para suas mensagens.',
      NSMicrophoneUsageDescription:
        'O microfone é usado quando você dita uma mensagem ou fala com um agente.',
      NSPhotoLibraryUsageDescription: 'As fotos que você escolhe são adicionadas à sua mensagem.',
      NSPhotoLibraryAddUsageDescription: 'As imagens que você salva ficam entre as suas fotos.',
      NSLocalNetworkUsageDescription: 'O app se conecta ao seu servidor, que pode estar na sua rede local.',
      NSCalendarsFullAccessUsageDescription: 'Seus agentes veem e adicionam eventos quando você pede.',
      NSRemindersFullAccessUsageDescription:
        'Seus agentes veem, adicionam e concluem lembretes quando você pede.',
      NSContactsUsageDescription: 'Seus agentes procuram pessoas nos seus contatos quando você pede.',
      NSLocationWhenInUseUsageDescription:
        'Seus agentes sabem onde você está quando você pergunta algo sobre isso.',
    },
    ru: {
      NSBluetoothAlwaysUsageDescription:
        'По Bluetooth приложение находит устройства Norvo рядом с вами и настраивает их.',
      NSCameraUsageDescription:
        'Камера считывает QR-коды для входа на ваших устройствах и делает фото для ваших сообщений.',
      NSMicrophoneUsageDescription: 'Микрофон нужен, когда вы диктуете сообщение или говорите с агентом.',
      NSPhotoLibraryUsageDescription: 'Выбранные вами фото добавляются в сообщение.',
      NSPhotoLibraryAddUsageDescription: 'Сохранённые вами изображения остаются среди ваших фото.',
      NSLocalNetworkUsageDescription:
        'Приложение подключается к вашему серверу, который может находиться в локальной сети.',
      NSCalendarsFullAccessUsageDescription:
        'Ваши агенты просматривают и добавляют события, когда вы об этом просите.',
      NSRemindersFullAccessUsageDescription:
        'Ваши агенты просматривают, добавляют и завершают напоминания, когда вы об этом просите.',
      NSContactsUsageDescription: 'Ваши агенты ищут людей в ваших контактах, когда вы об этом просите.',
      NSLocationWhenInUseUsageDescription:
        'Ваши агенты узнают, где вы находитесь, когда вы спрашиваете о чём-то связанном с этим.',
    },
    ja: {
      NSBluetoothAlwaysUsageDescription: 'Bluetoothで近くのNorvoボックスを見つけて設定します。',
      NSCameraUsageDescription:
        'カメラは、デバイスのサインインに使うQRコードの読み取りと、メッセージに添える写真の撮影に使います。',
      NSMicrophoneUsageDescription:
        'マイクは、メッセージを音声で入力するときや、エージェントと話すときに使います。',
      NSPhotoLibraryUsageDescription: '選んだ写真がメッセージに追加されます。',
      NSPhotoLibraryAddUsageDescription: '保存した画像は写真ライブラリに入ります。',
      NSLocalNetworkUsageDescription:
        'あなたのサーバーに接続します。サーバーはローカルネットワークにある場合があります。',
      NSCalendarsFullAccessUsageDescription: 'あなたが頼んだときに、エージェントが予定を確認し、追加します。',
      NSRemindersFullAccessUsageDescription:
        'あなたが頼んだときに、エージェントがリマインダーを確認し、追加し、完了にします。',
      NSContactsUsageDescription: 'あなたが頼んだときに、エージェントが連絡先から人を探します。',
      NSLocationWhenInUseUsageDescription:
        '現在地に関することを尋ねたときに、エージェントがあなたの居場所を確認します。',
    },
    ko: {
      NSBluetoothAlwaysUsageDescription: 'Bluetooth로 가까이 있는 Norvo 박스를 찾아 설정합니다.',
      NSCameraUsageDescription:
        '카메라는 기기 로그인에 쓰는 QR 코드를 읽고 메시지에 넣을 사진을 찍는 데 사용됩니다.',
      NSMicrophoneUsageDescription: '마이크는 메시지를 받아쓰게 하거나 에이전트와 대화할 때 사용됩니다.',
      NSPhotoLibraryUsageDescription: '선택한 사진이 메시지에 추가됩니다.',
      NSPhotoLibraryAddUsageDescription: '저장한 이미지는 사진 보관함에 보관됩니다.',
      NSLocalNetworkUsageDescription: '로컬 네트워크에 있을 수 있는 사용자의 서버에 연결합니다.',
      NSCalendarsFullAccessUsageDescription: '요청하면 에이전트가 일정을 확인하고 추가합니다.',
      NSRemindersFullAccessUsageDescription: '요청하면 에이전트가 미리 알림을 확인하고 추가하고 완료합니다.',
      NSContactsUsageDescription: '요청하면 에이전트가 연락처에서 사람을 찾습니다.',
      NSLocationWhenInUseUsageDescription: '위치와 관련된 질문을 하면 에이전트가 현재 위치를 확인합니다.',
    },
    'zh-Hans': {
      NSBluetoothAlwaysUsageDescription: '通过蓝牙查找并设置你附近的 Norvo 盒子。',
      NSCameraUsageDescription: '相机用于扫描登录设备的二维码，以及为消息拍照。',
      NSMicrophoneUsageDescription: '在你口述消息或与智能体通话时使用麦克风。',
      NSPhotoLibraryUsageDescription: '你选择的照片会添加到消息中。',
      NSPhotoLibraryAddUsageDescription: '你保存的图片会存入照片图库。',
      NSLocalNetworkUsageDescription: '本 App 会连接你的服务器，它可能位于本地网络中。',
      NSCalendarsFullAccessUsageDescription: '在你提出要求时，智能体会查看和添加日程。',
      NSRemindersFullAccessUsageDescription: '在你提出要求时，智能体会查看、添加和完成提醒事项。',
      NSContactsUsageDescription: '在你提出要求时，智能体会在联系人中查找。',
      NSLocationWhenInUseUsageDescription: '在你询问与位置有关的事情时，智能体会获知你所在的位置。',
    },
    'zh-Hant': {
      NSBluetoothAlwaysUsageDescription: '透過藍牙尋找並設定你附近的 Norvo 盒子。',
      NSCameraUsageDescription: '相機用於掃描登入裝置的 QR Code，以及為訊息拍照。',
      NSMicrophoneUsageDescription: '在你口述訊息或與智慧體通話時使用麥克風。',
      NSPhotoLibraryUsageDescription: '你選擇的照片會加入訊息。',
      NSPhotoLibraryAddUsageDescription: '你儲存的圖片會存入照片圖庫。',
      NSLocalNetworkUsageDescription: '本 App 會連接你的伺服器，它可能位於區域網路中。',
      NSCalendarsFullAccessUsageDescription: '在你提出要求時，智慧體會查看和加入行程。',
      NSRemindersFullAccessUsageDescription: '在你提出要求時，智慧體會查看、加入和完成提醒事項。',
      NSContactsUsageDescription: '在你提出要求時，智慧體會在聯絡人中尋找。',
      NSLocationWhenInUseUsageDescription: '在你詢問與位置有關的事情時，智慧體會得知你所在的位置。',
    },
  };

/**
 * Declares the permissions with their reasons. The configuration itself would carry all languages into the web app,
 * and Expo's `locales` writes files for Android too.
 */
export const withPermissionReasons: ConfigPlugin<readonly PermissionReason[]> = (config, declared) => {
  // Narrows a language's texts to the permissions that the app declares. With
  // `['NSCameraUsageDescription']` and `'de'`, the result has that one key and the German sentence
  // about the camera. An empty list gives an empty object, and a name listed twice appears once,
  // because the later entry replaces the equal earlier one. Both steps below go through this
  // function, so Info.plist and the language files cover the same permissions, and a permission
  // that isn't in the list gets no text from either.
  const reasonsIn = (language: LanguageCode) =>
    Object.fromEntries(declared.map((name) => [name, PERMISSION_REASONS[language][name]]));
  // The property list itself holds the English texts. iOS shows them when it finds no translation
  // for the user's language, and a permission's key has to be present there for the app to be
  // allowed to ask at all: translations alone don't declare it. The configuration that this
  // returns is handed to the next step, so that one configuration carries both changes.
  const inEnglish = withInfoPlist(config, (file) => {
    // Adds to what the property list holds already instead of replacing it, because the list also
    // has entries that have nothing to do with permissions. An entry with the same name is
    // overwritten by the English text here. An entry whose name isn't among the declared ones
    // stays as it was, so taking a permission out of the list doesn't delete a key that is already
    // in the file.
    Object.assign(file.modResults, reasonsIn('en'));
    return file;
  });
  // The translations need the Xcode project and not only files on disk: a strings file reaches the
  // built app only when the project lists it among its resources. The callback is asynchronous
  // because the files are written on the way, and the project may be saved only after that has
  // finished.
  return withXcodeProject(inEnglish, async (file) => {
    // Builds one object with the language codes as keys, such as `{ en: {…}, de: {…} }`, each
    // holding only the declared texts. English is included if it is among the supported codes,
    // although Info.plist has the same sentences. The codes also name the folders for the files,
    // as in `zh-Hans.lproj`, so they must be codes that iOS knows. A language that is in
    // `PERMISSION_REASONS` but not among the supported codes would get no file.
    const locales = Object.fromEntries(SUPPORTED_LANGUAGE_CODES.map((code) => [code, reasonsIn(code)]));
    // This is the root of the whole app, not its `ios` folder, because the function below finds
    // the native project from there by itself.
    const { projectRoot } = file.modRequest;
    // The function takes the languages from `locales` in its first argument, so a small object
    // with just that property is enough, and the app's real configuration stays free of the texts.
    // For each language it writes an `InfoPlist.strings` file, with every text between double
    // quotes, and registers the file in the project. It hands back the project, which has to be
    // stored in `modResults` again, since that is what gets saved afterwards.
    file.modResults = await IOSConfig.Locales.setLocalesAsync(
      { locales },
      { projectRoot, project: file.modResults },
    );
    return file;
  });
};
