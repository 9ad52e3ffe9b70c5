import { startCaseEvents } from 'core/module/cases/CaseEventManager';
import { startCasesModal } from 'core/module/cases/ui/modal/CasesModal';
import { startAlarms } from 'core/module/alarm/AlarmManager';
import { startLocationMocking } from 'core/module/debug/LocationMocking';
import { startDeveloperCommands } from 'core/module/debug/remote/DebugRequestInjector';
import { startDebugMode } from 'core/module/debug/DebugService';
import { restoreDeveloperPassword } from 'core/module/debug/DebugStorage';
import { startDeviceReports } from 'core/module/device/DeviceStats';
import { startFeedbackModal } from 'core/module/feedback/ui/dialog/FeedbackModal';
import { startIncidents } from 'core/module/incident/leftIncident';
import { startMemos } from 'core/module/memos/MemoManager';
import { startNoticesToServer, startServerEvents } from 'core/module/notifications/serverNotices';
import { startLatePhotos } from 'core/module/parts/latePhotos';
import { startBeaconModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconModal';
import { startScanning } from 'core/module/scannable/ScanService';
import { startSchedules } from 'core/module/schedule/ScheduleDAO';
import { startShiftNotices } from 'core/module/shifts/notification/ShiftNotificationService';
import { startTaskReminders } from 'core/module/task/notification/TaskNotificationService';
import { startTours } from 'core/module/task/tour/TourService';
import { startWorkTime } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackService';
import { startSites } from 'core/module/zone/ZoneService';
import { registerScreens } from 'core/start/screens';
import { startAppStatus } from 'core/utils/AppStatus';
import { startAudio } from 'core/utils/audio/AudioService';
import { startBackButton } from 'core/utils/BackButtonService';
import { startBackgroundMode } from 'core/utils/phone/BackgroundModeService';
import { startButtons } from 'core/utils/buttons/ButtonsListenerService';
import { startSetup } from 'core/utils/bootstrap/setup/BootstrapModal';
import { startPictureDelivery } from 'core/utils/camera/InterruptedPicture';
import { startClickDetection } from 'core/utils/ClickDetection';
import { startLocationModal } from 'core/utils/geolocation/dialog/LocationModal';
import { startLocation } from 'core/utils/geolocation/LocationService';
import { startPlayServicesVersion } from 'core/utils/geolocation/PlayServicesPlugin';
import { startMaintenanceAlert } from 'core/utils/http/maintenance/MaintenanceAlert';
import { startIntervalBroadcaster } from 'core/utils/IntervalBroadcaster';
import { startUnsentChanges } from 'core/utils/http/UnsentChanges';
import { startKeyboard } from 'core/utils/keyboard/KeyboardService';
import { startLanguage } from 'core/utils/language/LanguageDAO';
import { startScreenTransitions } from 'core/utils/loading/AnimationService';
import { startFailedRequestLogger } from 'core/utils/log/FailedRequestLogger';
import { startRequestedFeedback } from 'core/utils/log/FeedbackService';
import { startLogHousekeeping } from 'core/utils/log/LogHousekeeping';
import { startPlatformInfo } from 'core/utils/log/PlatformInfo';
import { startRequestLogger } from 'core/utils/log/RequestLogger';
import { startNavigation } from 'core/utils/navigation/StateService';
import { startNetwork } from 'core/utils/network/NetworkService';
import { startNotifications } from 'core/utils/notifications/NotificationService';
import { startTagReader } from 'core/utils/nfc/NFCService';
import { startStatusBar } from 'core/utils/phone/StatusBarPlugin';
import { populateDevice } from 'core/utils/platform/DeviceConfigurator';
import { startDisplay } from 'core/utils/screen/ScreenStatusListenerService';
import { startHardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { startPermissionRequests } from 'core/utils/status/PermissionRequestCompleteHandler';
import { startFullStorage } from 'core/utils/storage/FullStorage';
import { logUnrestoredRecords } from 'core/utils/storage/recordCopies';
import { cleanDatabasesAtStart } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import { startSessionRestore } from 'core/utils/storage/session/SessionLoader';
import { startSyncModal } from 'core/utils/sync/dialog/SyncModal';
import { startSyncService } from 'core/utils/sync/SyncService';
import { startTheme } from 'core/utils/theme/ThemeDAO';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';
import { startUpdates } from 'core/utils/update/UpdateManager';
import { startVersions } from 'core/utils/update/VersionService';

/**
 * Steps that create the services that run from the start and register their hook handlers. The order decides which
 * handler of a hook runs first: the core's steps, then alarms, event poll, post-login set-up, then the other features
 * by folder name, then what must come last.
 */
export const startupSteps: (() => void)[] = [
  registerScreens,
  startAppStatus,
  startNavigation,
  startScreenTransitions,
  startAudio,
  startBackButton,
  startBackgroundMode,
  startClickDetection,
  populateDevice,
  startIntervalBroadcaster,
  startFailedRequestLogger,
  startRequestedFeedback,
  startPlatformInfo,
  startRequestLogger,
  startLogHousekeeping,
  logUnrestoredRecords,
  startFullStorage,
  cleanDatabasesAtStart,
  startSessionRestore,

  startNetwork,
  startTagReader,
  startDisplay,
  startButtons,
  startKeyboard,
  startStatusBar,
  startPictureDelivery,
  startHardwareWatcher,
  startPlayServicesVersion,
  startLocation,
  startLocationModal,
  startPermissionRequests,

  startLanguage,
  startTheme,
  startMaintenanceAlert,
  startNotifications,

  startAlarms,
  startServerEvents,
  startSetup,

  startCaseEvents,
  startCasesModal,
  restoreDeveloperPassword,
  startDebugMode,
  startDeveloperCommands,
  startLocationMocking,
  startDeviceReports,
  startFeedbackModal,
  startIncidents,
  startMemos,
  startNoticesToServer,
  startLatePhotos,
  startScanning,
  startBeaconModal,
  startSchedules,
  startShiftNotices,
  startTaskReminders,
  startTours,
  startWorkTime,
  startSites,

  startSyncModal,
  startSyncService,
  startUnsentChanges,
  restartHeartbeatOnReset,
  startUpdates,
  startVersions,
];
