import type {
  ActiveCall,
  ChatTarget,
  DesktopDeviceInfo,
  Id,
  ImageMenuRequest,
  JustUpdatedInfo,
  LinkMetadata,
  MessageTarget,
  NativeNotificationOptions,
  OpenChatRequest,
  RingAction,
  RingWindowRequest,
  SaveDialogAnswer,
  SaveDialogOptions,
  StorageSettings,
  TrackingSettings,
  TrackingState,
  TrackingStateChange,
  TrackingStatus,
  TrackingTransitionResult,
  UpdateCheckAnswer,
  WorkerPoolStats,
} from './records';

/** A request failed; `error` is the text of the failure. Requests are answered, never rejected. */
export interface Refusal {
  success: false;
  error: string;
}

export type BridgeResult<Fields = unknown> = ({ success: true } & Fields) | Refusal;

interface Request<Args extends unknown[], Answer> {
  args: Args;
  answer: Answer;
}
type Ask<Args extends unknown[] = [], Fields = unknown> = Request<Args, BridgeResult<Fields>>;

/** The local AI engine tells its failures apart by `code`. */
export interface AIRefusal {
  success: false;
  code: string;
  message: string;
  details: unknown;
}
type AskAI<Args extends unknown[] = [], Fields = unknown> = Request<
  Args,
  ({ success: true } & Fields) | AIRefusal
>;

/** Every request that a page can send, with its arguments and its answer. */
export interface RequestChannels {
  'worker:execute': Ask<[type: string, data: unknown], { result: unknown }>;
  'worker:executeParallel': Ask<[type: string, data: unknown[]], { results: unknown[] }>;
  'worker:getStats': Ask<[], { stats: WorkerPoolStats }>;

  'app:getVersion': Request<[], { success: boolean; version: string; error?: string }>;
  'app:getDeviceInfo': Ask<[], DesktopDeviceInfo>;
  'app:getAutoLaunchStatus': Ask<[], { enabled: boolean }>;
  'app:setAutoLaunch': Ask<[enabled: boolean], { enabled: boolean }>;
  'app:setBadgeCount': Ask<[count: number], { count: number }>;
  'app:flashFrame': Ask<[on: boolean]>;

  'app:checkForUpdates': Ask<[], UpdateCheckAnswer>;
  'app:downloadUpdate': Ask;
  'app:getJustUpdated': Request<[], JustUpdatedInfo>;
  'app:installUpdate': Ask;

  'call:showRingWindow': Ask<[request: RingWindowRequest]>;
  'call:closeRingWindow': Ask;
  'call:ringAction': Ask<[action: RingAction, callId: Id]>;
  'call:setActive': Ask<[call: ActiveCall | null]>;

  'tracking:checkIn': Ask<[], TrackingTransitionResult>;
  'tracking:brb': Ask<[], TrackingTransitionResult>;
  'tracking:back': Ask<[], TrackingTransitionResult>;
  'tracking:checkout': Ask<[], TrackingTransitionResult>;
  'tracking:syncBreakStarted': Ask<[], { synced: boolean }>;
  'tracking:syncBackFromBreak': Ask<[], { synced: boolean }>;
  'tracking:syncCheckedOut': Ask<[], { synced: boolean }>;
  /**
   * The day as the server has it, from an answer to a request with this token. It may be sent as often as the day is
   * loaded: the engine follows it, whatever it was doing. The answer is the state to show. It differs from the server's
   * while that has not heard yet of a break that began or ended on this machine.
   */
  'tracking:setAttendance': Ask<[token: string, state: TrackingState], { state: TrackingState }>;
  'tracking:getStatus': Ask<[], { status: TrackingStatus }>;
  'tracking:setToken': Ask<[token: string]>;
  'tracking:setSettings': Ask<[settings: TrackingSettings]>;
  'tracking:setStorageSettings': Ask<[settings: StorageSettings]>;
  'tracking:captureImmediate': Ask;

  'auth:loadCredentials': Request<
    [],
    BridgeResult<{ email: string; password: string }> | { success: false; message: string }
  >;
  'auth:saveCredentials': Ask<[email: string, password: string]>;
  'auth:clearCredentials': Ask;
  'auth:loginSuccess': Ask;
  'auth:logout': Ask;
  'attendance:getStatus': Ask;

  'notification:setBadgeCount': Ask<[count: number]>;
  'notification:show': Ask<[options: NativeNotificationOptions]>;
  'notification:clearAll': Ask;
  'notification:showDownload': Ask<[download: { fileName: string; filePath: string }]>;
  'fetch:og-metadata': Request<[url: string], { success: true; data: LinkMetadata } | { success: false }>;
  'audio:transcribe': Ask<[audio: Uint8Array], { text: string }>;

  'shell:openExternal': Ask<[url: string]>;
  'shell:showItemInFolder': Ask<[path: string]>;
  'window:openUrl': Ask<[url: string]>;
  'window:openChat': Ask<[request: OpenChatRequest]>;
  /** Puts the page's own window before the employee, also from the dock or the taskbar. */
  'window:focus': Ask;

  'dialog:showSaveDialog': Request<[options: SaveDialogOptions], SaveDialogAnswer>;
  'fs:writeFile': Ask<[path: string, data: Uint8Array]>;
  'path:basename': Request<[path: string], string>;
  'path:join': Request<string[], string | null>;
  'video:convertMovToMp4': Ask<[mov: Uint8Array], { data: Uint8Array }>;

  'clipboard:writeImage': Ask<[dataUrl: string]>;
  'clipboard:writeImageFromUrl': Ask<[url: string]>;
  'clipboard:writeImageBuffer': Ask<[image: Uint8Array]>;
  'contextMenu:showImageMenu': Ask<[menu: ImageMenuRequest], { action: string | null }>;
  'contextMenu:showInputMenu': Ask<[menu: { hasSelection: boolean }]>;

  'ai:init': AskAI<[options?: object]>;
  'ai:status': AskAI;
  'ai:send': AskAI<[request: { conversationId: string; message: string; options?: object }]>;
  'ai:cancel': AskAI<[requestId: string], { cancelled: boolean }>;
  'ai:reset': AskAI<[conversationId: string]>;
  'ai:unload': AskAI;
  'ai:listConversations': AskAI<[], { conversations: unknown[] }>;
  'ai:createConversation': AskAI<[], { conversationId: string }>;
  'ai:getConversationMessages': AskAI<[conversationId: string], { messages: unknown[] }>;
  'ai:deleteConversation': AskAI<[conversationId: string]>;
  'ai:listMemoryFacts': AskAI<[], { facts: unknown[] }>;
  'ai:deleteMemoryFact': AskAI<[factId: string]>;
  'ai:clearMemory': AskAI;
  'ai:listModels': AskAI<[], { models: unknown[]; hardware: unknown }>;
  'ai:setModel': AskAI<[modelId: string | null]>;
}

/** Every event that the desktop process sends to a page, with its payload. */
export interface EventChannels {
  /** The server has refused the session's token: whoever still has this one signs out and says why. To every page. */
  'auth:sessionEnded': { token: string };

  'tracking:idle': { isIdle: true; timestamp: number };
  'tracking:active': { isIdle: false; timestamp: number };
  'tracking:screenLock': { isLocked: true; timestamp: number };
  'tracking:screenUnlock': { isLocked: false; timestamp: number };
  'tracking:stateChange': TrackingStateChange;
  'tracking:notification': unknown;

  'notification:clicked': MessageTarget;
  'notification:reply': ChatTarget & { message: string };
  'notification:show-reply': ChatTarget;
  'announcement:clicked': { announcementId: Id };

  'call:ringAction': { action: RingAction; callId: Id };
  'app:show-about': undefined;

  'update-checking': Record<string, never>;
  'update-available': { currentVersion: string; newVersion: string; releaseNotes?: unknown };
  'update-not-available': { currentVersion?: string; latestVersion?: string };
  'update-downloading': { percent: number; transferred: number; total: number; bytesPerSecond?: number };
  'update-downloaded': { version: string; autoRestart: false };
  'update-error': { message: string; code?: string; isTimeout?: boolean };
  'update-successful': { version: string; currentVersion: string };
  'update-log': { message: string };

  'ai:event': unknown;

  /** To the splash page alone, which is no page of the interface. `progress` is a percentage. */
  'splash-progress': { message?: string; progress?: number };
}

export type RequestChannel = keyof RequestChannels;
export type RequestArgs<C extends RequestChannel> = RequestChannels[C]['args'];
export type RequestAnswer<C extends RequestChannel> = RequestChannels[C]['answer'];

export type EventChannel = keyof EventChannels;
