import type { ProviderToken } from '@angular/core';
import { AlarmManager } from 'core/module/alarm/AlarmManager';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HeaderService } from 'core/module/header/HeaderService';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourService } from 'core/module/task/tour/TourService';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { AudioService } from 'core/utils/audio/AudioService';
import { Config } from 'core/utils/config/Config';
import { FileSystem } from 'core/utils/files/FileSystem';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { HookService } from 'core/utils/HookService';
import { Http } from 'core/utils/http/Http';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { StateService } from 'core/utils/navigation/StateService';
import { NetworkService } from 'core/utils/network/NetworkService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { ReloadService } from 'core/utils/ReloadService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Session } from 'core/utils/storage/session/Session';
import { SyncService } from 'core/utils/sync/SyncService';
import { ThemeDAO } from 'core/utils/theme/ThemeDAO';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { VersionService } from 'core/utils/update/VersionService';

/** What `$debug.inject` finds. Add whatever you look for in the console. */
export const developerServices: Readonly<Record<string, ProviderToken<unknown>>> = {
  AlarmManager,
  AnimationService,
  AudioService,
  BeaconDAO,
  CaseDAO,
  CheckPointDAO,
  Config,
  DebugStorage,
  DeviceDAO,
  FileSystem,
  HardwareStatus,
  HeaderService,
  HookService,
  Http,
  IncidentDAO,
  KeyDAO,
  LanguageDAO,
  LocationService,
  Log,
  ModalService,
  NetworkService,
  NFCService,
  NotificationService,
  Platform,
  PopupService,
  ReloadService,
  ScheduleDAO,
  Session,
  ShiftDAO,
  StateService,
  SyncService,
  ThemeDAO,
  Time,
  ToastService,
  TourCaseDAO,
  TourService,
  UserDAO,
  VersionService,
  WorkTimeTrackDAO,
  ZoneDAO,
  ZoneService,
};
