import { startDeviceReports } from 'core/module/device/DeviceStats';
import { registerScreens } from 'core/start/screens';
import { startAppStatus } from 'core/utils/AppStatus';
import { startAudio } from 'core/utils/audio/AudioService';
import { startBackButton } from 'core/utils/BackButtonService';
import { startBackgroundMode } from 'core/utils/backgroundMode/BackgroundModeService';
import { startButtons } from 'core/utils/buttons/ButtonsListenerService';
import { startClickDetection } from 'core/utils/ClickDetection';
import { startIntervalBroadcaster } from 'core/utils/IntervalBroadcaster';
import { startKeyboard } from 'core/utils/keyboard/KeyboardService';
import { startScreenTransitions } from 'core/utils/loading/AnimationService';
import { startLogHousekeeping } from 'core/utils/log/LogHousekeeping';
import { startNavigation } from 'core/utils/navigation/StateService';
import { startNetwork } from 'core/utils/network/NetworkService';
import { startTagReader } from 'core/utils/nfc/NFCService';
import { startStatusBar } from 'core/utils/phone/StatusBarPlugin';
import { populateDevice } from 'core/utils/platform/DeviceConfigurator';
import { startDisplay } from 'core/utils/screen/ScreenStatusListenerService';
import { startHardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { startPermissionRequests } from 'core/utils/status/PermissionRequestCompleteHandler';
import { startFullStorage } from 'core/utils/storage/FullStorage';
import { startSyncService } from 'core/utils/sync/SyncService';
import { restartHeartbeatOnReset } from 'core/utils/timer/NativeTimerService';
import { confirmStart } from 'core/utils/update/confirmStart';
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
  startLogHousekeeping,
  startFullStorage,

  startNetwork,
  startTagReader,
  startDisplay,
  startButtons,
  startKeyboard,
  startStatusBar,
  startHardwareWatcher,
  startPermissionRequests,

  startSyncService,
  restartHeartbeatOnReset,

  startDeviceReports,

  confirmStart,
  startVersions,
];
