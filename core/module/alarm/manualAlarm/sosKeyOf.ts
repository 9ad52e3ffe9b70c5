/*
 * Finds out how a model of phone reports its SOS key, and wraps that in a list of at most one
 * config.
 */
import { AlarmButtonConfig } from 'core/module/alarm/manualAlarm/AlarmButtonConfig';

type Key = Partial<AlarmButtonConfig>;

const pressed = (prefix: string, up: string, down: string): Key => ({
  upIntent: `${prefix}${up}`,
  downIntent: `${prefix}${down}`,
});
const SONIM = pressed('com.sonim.intent.action.SOS_KEY_', 'UP', 'DOWN');
const FUNCTION_KEY = pressed('android.intent.action.FUNCTION_KEY1_', 'RELEASED', 'DOWN_PRESSED');

const KEYS: Partial<Record<string, Key>> = {
  XP7700: SONIM,
  XP8800: SONIM,
  'Action-X3': { code: 300, wakeUpIntent: 'android.intent.action.FUNCTION_KEY_LONG_PRESSED' },
  'Core-X4': { code: 416 },
  'Core-T4': { code: 416 },
  'Core-M5': FUNCTION_KEY,
  'Core-X5': FUNCTION_KEY,
};

/** The SOS key of a phone, for the list that the phone wants; empty when it has none. */
export function sosKeyOf(model = ''): AlarmButtonConfig[] {
  // Smart-Ex phones are known by a part of their name, the others by the exact one: 'XP8800' gives
  // the intents 'com.sonim.intent.action.SOS_KEY_UP' and '..._DOWN', while 'XP8800 Pro' would give
  // an empty list.
  const key = model.includes('Smart-Ex') ? pressed('com.ecom.intent.action.SOS_BUTTON_', 'UP', 'DOWN') : KEYS[model];
  return key ? [new AlarmButtonConfig(key)] : [];
}
