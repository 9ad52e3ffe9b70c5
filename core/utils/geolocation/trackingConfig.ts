import type { Platform } from 'core/utils/platform/Platform';
import { translate } from 'core/utils/translation/translate';

/** How exact a position has to be, in the service's numbers. */
export function accuracyCodes({ isIOS }: Platform) {
  return { HIGH: isIOS ? -2 : -1, MEDIUM: 0, LOW: 10 };
}

/** The body of an upload. The service fills each place in double braces. */
const TEMPLATE = `{
  "latitude": {{latitude}}, "longitude": {{longitude}}, "accuracy": {{accuracy}},
  "heading": {{heading}}, "altitude": {{altitude}}, "speed": {{speed}}, "time": "{{timestamp}}",
  "meta": {
    "odometer": {{odometer}},
    "activity": {
      "type": "{{activity.type}}", "is_moving": {{is_moving}}, "confidence": {{activity.confidence}}
    },
    "battery": { "is_charging": {{battery.is_charging}}, "level": {{battery.level}} }
  }
}`.replace(/\s+/g, ' ');

/** Handed to the service once a run. Lengths are metres; its counts of time differ from key to key. */
export function trackingConfig(platform: Platform, url: string) {
  return {
    autoSync: true,
    desiredAccuracy: accuracyCodes(platform).HIGH,
    distanceFilter: 30,
    disableElasticity: false,
    heartbeatInterval: 30, // seconds
    stopTimeout: 5, // minutes
    stopOnTerminate: true,
    startOnBoot: false,
    url,
    logLevel: 1,
    locationTemplate: TEMPLATE,
    geofenceTemplate: TEMPLATE,
    locationsOrderDirection: 'DESC',
    maxRecordsToPersist: -1,
    ...(platform.isIOS ? iosConfig() : androidConfig()),
  };
}

function iosConfig() {
  return {
    preventSuspend: false,
    stationaryRadius: 10,
    locationAuthorizationRequest: 'Always',
    locationAuthorizationAlert: {
      titleWhenNotEnabled: translate('LS_LOCATION_TITLE_NOT_ENABLED'),
      titleWhenOff: translate('LS_LOCATION_TITLE_WHEN_OFF'),
      instructions: translate('LS_LOCATION_INSTRUCTIONS'),
      cancelButton: translate('ABORT_FORM'),
      settingsButton: translate('SETTINGS'),
    },
  };
}

function androidConfig() {
  return {
    foregroundService: true,
    geofenceModeHighAccuracy: true,
    fastestLocationUpdateInterval: 1000, // ms
    notification: {
      channelName: translate('GPS_BACKGROUND_TRACKING'),
      title: translate('GPS_BACKGROUND_TRACKING_ACTIVE'),
      text: translate('GPS_BACKGROUND_TRACKING_ENABLED'),
    },
    // The service fills the places in single braces.
    backgroundPermissionRationale: {
      title: translate('LS_BG_LOCATION_TITLE'),
      message: translate('LS_BG_LOCATION_MESSAGE'),
      positiveAction: translate('LS_CHANGE_TO'),
      negativeAction: translate('ABORT_FORM'),
    },
  };
}

/** The rarer the positions, the less the battery has to give. Each tier also takes back what another one has set. */
export function tierOf(intervalMs: number, platform: Platform) {
  const { HIGH, MEDIUM } = accuracyCodes(platform);
  const tier = (desiredAccuracy: number, distanceFilter: number, preventSuspend = false) => ({
    autoSync: true,
    maxRecordsToPersist: -1,
    desiredAccuracy,
    distanceFilter,
    preventSuspend,
  });
  if (intervalMs <= 15_000) return tier(HIGH, 10, true);
  if (intervalMs <= 30_000) return tier(HIGH, 30);
  return tier(MEDIUM, intervalMs <= 120_000 ? 50 : 100);
}
