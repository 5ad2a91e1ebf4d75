import type {
  ActiveCall,
  DaySummary,
  DesktopDeviceInfo,
  Id,
  ImageMenuRequest,
  JustUpdatedInfo,
  LinkMetadata,
  MessageTarget,
  Miscounted,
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

/** A request failed with the message `error`. Requests are answered, never rejected. */
export interface Failure {
  success: false;
  error: string;
}

export type BridgeResult<Fields = unknown> = ({ success: true } & Fields) | Failure;

interface PlainRequest<Args extends unknown[], Answer> {
  args: Args;
  answer: Answer;
}
type Request<Args extends unknown[] = [], Fields = unknown> = PlainRequest<Args, BridgeResult<Fields>>;

/** Failures of the local AI engine carry a `code`. */
export interface AIFailure {
  success: false;
  code: string;
  message: string;
  details: unknown;
}
type AIRequest<Args extends unknown[] = [], Fields = unknown> = PlainRequest<
  Args,
  ({ success: true } & Fields) | AIFailure
>;

/** Every request that a page can send, with its arguments and its answer. */
export interface RequestChannels {
  'worker:execute': Request<[type: string, data: unknown], { result: unknown }>;
  'worker:executeParallel': Request<[type: string, data: unknown[]], { results: unknown[] }>;
  'worker:getStats': Request<[], { stats: WorkerPoolStats }>;

  'app:getVersion': PlainRequest<[], { success: boolean; version: string; error?: string }>;
  'app:getDeviceInfo': Request<[], DesktopDeviceInfo>;
  /** The time as the company's servers have it, in milliseconds since 1970. This machine's clock may be wrong. */
  'app:getCompanyTime': Request<[], { now: number }>;
  'app:getAutoLaunchStatus': Request<[], { enabled: boolean }>;
  'app:setAutoLaunch': Request<[enabled: boolean], { enabled: boolean }>;
  'app:setBadgeCount': Request<[count: number], { count: number }>;
  'app:flashFrame': Request<[on: boolean]>;

  'app:checkForUpdates': Request<[], UpdateCheckAnswer>;
  'app:downloadUpdate': Request;
  'app:getJustUpdated': PlainRequest<[], JustUpdatedInfo>;
  'app:installUpdate': Request;

  'call:showRingWindow': Request<[request: RingWindowRequest]>;
  'call:closeRingWindow': Request;
  'call:ringAction': Request<[action: RingAction, callId: Id]>;
  'call:setActive': Request<[call: ActiveCall | null]>;

  'tracking:checkIn': Request<[], TrackingTransitionResult>;
  'tracking:brb': Request<[], TrackingTransitionResult>;
  'tracking:back': Request<[], TrackingTransitionResult>;
  'tracking:checkout': Request<[], TrackingTransitionResult>;
  'tracking:syncBreakStarted': Request<[], { synced: boolean }>;
  'tracking:syncBackFromBreak': Request<[], { synced: boolean }>;
  'tracking:syncCheckedOut': Request<[], { synced: boolean }>;
  /**
   * The day as the server has it, from an answer to a request with this token. It may be sent as often as the day is
   * loaded: the engine follows it, whatever it was doing. The answer is the state to show. It differs from the server's
   * while that has not heard yet of a break that began or ended on this machine. `workedMs`, the day's work time, tells
   * when the employee stopped working on another device: nothing that was recorded after that is sent.
   */
  'tracking:setAttendance': Request<
    [token: string, state: TrackingState, workedMs?: number],
    { state: TrackingState; hasLeft?: boolean }
  >;
  /**
   * Checks out although the server cannot be reached: monitoring ends at once, and the server is told as soon as there is a
   * connection, also after a restart. Until then `hasLeft` is set in the answers to `tracking:setAttendance`.
   */
  'tracking:leave': Request<[summary: DaySummary]>;
  /** `hasLeft` while the server has not heard yet that the employee has checked out. */
  'tracking:getStatus': Request<[], { status: TrackingStatus; hasLeft?: boolean }>;
  /**
   * `account` names the employee of one company that the token stands for: what they could not send in an earlier session
   * goes out in this one. Without it nothing is kept for later.
   */
  'tracking:setToken': Request<[token: string, account?: string]>;
  'tracking:setSettings': Request<[settings: TrackingSettings]>;
  'tracking:setStorageSettings': Request<[settings: StorageSettings]>;
  'tracking:captureImmediate': Request;

  'auth:loadCredentials': PlainRequest<
    [],
    BridgeResult<{ email: string; password: string }> | { success: false; message: string }
  >;
  'auth:saveCredentials': Request<[email: string, password: string]>;
  'auth:clearCredentials': Request;
  'auth:loginSuccess': Request;
  'auth:logout': Request;
  /** The server has refused this token to the page. If it is still the session's, `auth:sessionEnded` follows. */
  'auth:endSession': Request<[refusedToken: string]>;
  'attendance:getStatus': Request;

  'notification:setBadgeCount': Request<[count: number]>;
  'notification:show': Request<[options: NativeNotificationOptions]>;
  'notification:clearAll': Request;
  'notification:showDownload': Request<[download: { fileName: string; filePath: string }]>;
  'fetch:og-metadata': PlainRequest<
    [url: string],
    { success: true; data: LinkMetadata } | { success: false }
  >;
  /** Whether the system shows notifications of the application. */
  'notification:getPermission': Request<[], { isAllowed: boolean }>;
  'audio:transcribe': Request<[audio: Uint8Array], { text: string }>;

  'shell:openExternal': Request<[url: string]>;
  'shell:showItemInFolder': Request<[path: string]>;
  'window:openUrl': Request<[url: string]>;
  'window:openChat': Request<[request: OpenChatRequest]>;
  /** Brings the page's own window to the front, also from the dock or the taskbar. */
  'window:focus': Request;

  'dialog:showSaveDialog': PlainRequest<[options: SaveDialogOptions], SaveDialogAnswer>;
  'fs:writeFile': Request<[path: string, data: Uint8Array]>;
  'path:basename': PlainRequest<[path: string], string>;
  'path:join': PlainRequest<string[], string | null>;
  'video:convertMovToMp4': Request<[mov: Uint8Array], { data: Uint8Array }>;

  'clipboard:writeImage': Request<[dataUrl: string]>;
  'clipboard:writeImageFromUrl': Request<[url: string]>;
  'clipboard:writeImageBuffer': Request<[image: Uint8Array]>;
  'contextMenu:showImageMenu': Request<[menu: ImageMenuRequest], { action: string | null }>;
  'contextMenu:showInputMenu': Request<[menu: { hasSelection: boolean }]>;

  'ai:init': AIRequest<[options?: object]>;
  'ai:status': AIRequest;
  'ai:send': AIRequest<[request: { conversationId: string; message: string; options?: object }]>;
  'ai:cancel': AIRequest<[requestId: string], { cancelled: boolean }>;
  'ai:reset': AIRequest<[conversationId: string]>;
  'ai:unload': AIRequest;
  'ai:listConversations': AIRequest<[], { conversations: unknown[] }>;
  'ai:createConversation': AIRequest<[], { conversationId: string }>;
  'ai:getConversationMessages': AIRequest<[conversationId: string], { messages: unknown[] }>;
  'ai:deleteConversation': AIRequest<[conversationId: string]>;
  'ai:listMemoryFacts': AIRequest<[], { facts: unknown[] }>;
  'ai:deleteMemoryFact': AIRequest<[factId: string]>;
  'ai:clearMemory': AIRequest;
  'ai:listModels': AIRequest<[], { models: unknown[]; hardware: unknown }>;
  'ai:setModel': AIRequest<[modelId: string | null]>;
}

/** Every event that the desktop process sends to a page, with its payload. */
export interface EventChannels {
  /** The server has refused this token. Every page that still has it signs out and says why. */
  'auth:sessionEnded': { token: string };

  'tracking:idle': { isIdle: true; timestamp: number };
  'tracking:active': { isIdle: false; timestamp: number };
  'tracking:screenLock': { isLocked: true; timestamp: number };
  'tracking:screenUnlock': { isLocked: false; timestamp: number };
  'tracking:stateChange': TrackingStateChange;
  /** Breaks that began or ended without a connection are counted by the server from when it heard of them. */
  'tracking:miscounted': Miscounted[];
  'tracking:notification': unknown;

  'notification:clicked': MessageTarget;
  'notification:reply': MessageTarget & { message: string };
  'notification:show-reply': MessageTarget;
  'announcement:clicked': { announcementId: Id };

  'call:ringAction': { action: RingAction; callId: Id };
  'app:show-about': undefined;

  'update-checking': Record<string, never>;
  'update-available': { currentVersion: string; newVersion: string; releaseNotes?: unknown };
  'update-not-available': { currentVersion?: string; latestVersion?: string };
  'update-downloading': { percent: number; transferred: number; total: number; bytesPerSecond?: number };
  'update-downloaded': { version: string; autoRestart: false };
  'update-error': { message: string; isTimeout?: boolean };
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
