/*
 * Builds one table that ties each screen name to the component that shows it and, for some, to
 * work done before, then hands it to the `Screens` service. The record type asks for an entry for
 * each `StateName`, so a new name needs its line here as well. A component may serve several
 * names: `FormController` stands under six, `AbsenceEditorView` under both create and edit, so
 * such a component can't take its own class as proof of which screen is open. Preloaders are
 * shared too, as `ZonesPreloader` is by the zone list and six admin screens. The table takes
 * effect through `registerScreens`.
 */
import { AdminView } from 'core/module/admin/AdminView';
import { AdminBeaconView } from 'core/module/admin/beacons/AdminBeaconView';
import { AdminKeyController } from 'core/module/admin/keys/AdminKeyController';
import { AdminKeysController } from 'core/module/admin/keys/AdminKeysController';
import { AdminKeysPreloader } from 'core/module/admin/keys/AdminKeysPreloader';
import { AdminAddCheckpointController } from 'core/module/admin/tags/AdminAddCheckpointController';
import { AdminReadCheckpointController } from 'core/module/admin/tags/AdminReadCheckpointController';
import { AdminSwapCheckpointController } from 'core/module/admin/tags/AdminSwapCheckpointController';
import { AdminSwapCheckPointsPreloader } from 'core/module/admin/tags/AdminSwapCheckPointsPreloader';
import { AdminTourListZonesView } from 'core/module/admin/tours/AdminTourListZonesView';
import { AdminToursView } from 'core/module/admin/tours/AdminToursView';
import { AdminTourEditView } from 'core/module/admin/tours/edit/AdminTourEditView';
import { AdminCreateGeoFenceView } from 'core/module/admin/tours/geofence/AdminCreateGeoFenceView';
import { AdminTourPointEditView } from 'core/module/admin/tours/point/AdminTourPointEditView';
import { AdminTourPointView } from 'core/module/admin/tours/point/AdminTourPointView';
import { AdminTourView } from 'core/module/admin/tours/tour/AdminTourView';
import { AdminUserController } from 'core/module/admin/users/AdminUserController';
import { AdminUserPreloader } from 'core/module/admin/users/AdminUserPreloader';
import { AdminUsersController } from 'core/module/admin/users/AdminUsersController';
import { AdminUsersPreloader } from 'core/module/admin/users/AdminUsersPreloader';
import { AdminBeaconListZonesController } from 'core/module/admin/zones/AdminBeaconListZonesController';
import { AdminSwapListZonesController } from 'core/module/admin/zones/AdminSwapListZonesController';
import { AdminZonesController } from 'core/module/admin/zones/AdminZonesController';
import { CounterController } from 'core/module/counter/CounterController';
import { AboutController } from 'core/module/help/AboutController';
import { HelpController } from 'core/module/help/HelpController';
import { StatusController } from 'core/module/help/StatusController';
import { AbsenceEditorView } from 'core/module/absences/ui/AbsenceEditorView';
import { AbsencesView } from 'core/module/absences/ui/AbsencesView';
import { AbsenceView } from 'core/module/absences/ui/AbsenceView';
import { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import { AgendaController } from 'core/module/agenda/AgendaController';
import { AgendaPreloader } from 'core/module/agenda/AgendaPreloader';
import { FeedbackController } from 'core/module/feedback/ui/view/FeedbackController';
import { CasesPreloader } from 'core/module/cases/ui/CasesPreloader';
import { CasesView } from 'core/module/cases/ui/CasesView';
import { CaseView } from 'core/module/cases/ui/case/CaseView';
import { CaseJobView } from 'core/module/cases/ui/case/task/CaseJobView';
import { FilesController } from 'core/module/file/ui/FilesController';
import { FilesPreloader } from 'core/module/file/ui/FilesPreloader';
import { IncidentController } from 'core/module/incident/ui/IncidentController';
import { LoginController } from 'core/module/login/view/LoginController';
import { MemoController } from 'core/module/memos/ui/memo/MemoController';
import { MemosController } from 'core/module/memos/ui/memos/MemosController';
import { OfflineModeController } from 'core/module/offlineMode/view/OfflineModeController';
import { PasswordController } from 'core/module/password/view/PasswordController';
import { CheckPointsController } from 'core/module/scannable/checkpoint/ui/CheckPointsController';
import { KeysController } from 'core/module/scannable/key/ui/KeysController';
import { KeysPreloader } from 'core/module/scannable/key/ui/KeysPreloader';
import { CameraSettingsController } from 'core/module/settings/camera/CameraSettingsController';
import { SettingsController } from 'core/module/settings/SettingsController';
import { SoundSettingsController } from 'core/module/settings/sound/SoundSettingsController';
import { ShiftCaseDetailsPreloader } from 'core/module/shifts/ui/shift/ShiftCaseDetailsPreloader';
import { ShiftCaseDetailsView } from 'core/module/shifts/ui/shift/ShiftCaseDetailsView';
import { ShiftCasesView } from 'core/module/shifts/ui/ShiftCasesView';
import { StartController } from 'core/module/start/StartController';
import { FormController } from 'core/module/task/form/ui/FormController';
import { JobsController } from 'core/module/task/job/ui/JobsController';
import { ToursController } from 'core/module/task/tour/list/ToursController';
import { TimeClockController } from 'core/module/timeclock/TimeClockController';
import { TimeClockEditorController } from 'core/module/timeclock/TimeClockEditorController';
import { TourController } from 'core/module/task/tour/ui/view/TourController';
import { UnfinishedTourPreloader } from 'core/module/task/tour/UnfinishedTourPreloader';
import { WorkTimeTrackController } from 'core/module/timetrack/workTimeTrack/ui/WorkTimeTrackController';
import { ZoneTimeTrackController } from 'core/module/timetrack/zoneTimeTrack/ui/ZoneTimeTrackController';
import { ZonesController } from 'core/module/zone/list/view/ZonesController';
import { ZonesPreloader } from 'core/module/zone/list/ZonesPreloader';
import { ZonePreloader } from 'core/module/zone/view/ZonePreloader';
import { ZoneView } from 'core/module/zone/view/ZoneView';
import { ScreenParts } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';
import { StyleGuideButtonsController } from 'core/utils/styleGuide/buttons/StyleGuideButtonsController';
import { StyleGuideCardsView } from 'core/utils/styleGuide/cards/StyleGuideCardsView';
import { StyleGuideFormController } from 'core/utils/styleGuide/form/StyleGuideFormController';
import { StyleGuideInfoBoxesController } from 'core/utils/styleGuide/infoboxes/StyleGuideInfoBoxesController';
import { StyleGuideListController } from 'core/utils/styleGuide/list/StyleGuideListController';
import { StyleGuidePopupController } from 'core/utils/styleGuide/popup/StyleGuidePopupController';
import { StyleGuideController } from 'core/utils/styleGuide/StyleGuideController';
import { StyleGuideTabsController } from 'core/utils/styleGuide/tabs/StyleGuideTabsController';

/** The component and the preload step of each screen. */
const screens: Record<StateName, ScreenParts> = {
  LOGIN: { component: LoginController },
  OFFLINE_MODE: { component: OfflineModeController },
  TIME_CLOCK: { component: TimeClockController },
  TIME_CLOCK_CONTROLS: { component: TimeClockEditorController },
  CHANGE_PASSWORD: { component: PasswordController },
  HELP: { component: HelpController },
  HELP_ABOUT: { component: AboutController },
  HELP_DIAGNOSIS: { component: StatusController },
  HELP_FEEDBACK: { component: FeedbackController },
  ALARM_CHECK: { component: AlarmCheckController },
  START: { component: StartController },
  ABSENCES: { component: AbsencesView },
  ABSENCE_CREATE: { component: AbsenceEditorView },
  ABSENCE: { component: AbsenceView },
  ABSENCE_EDIT: { component: AbsenceEditorView },
  SHIFTS: { component: ShiftCasesView },
  SHIFT: { component: ShiftCaseDetailsView, preloader: ShiftCaseDetailsPreloader },
  TIME_TRACK: { component: WorkTimeTrackController },
  SETTINGS: { component: SettingsController },
  CAMERA_SETTINGS: { component: CameraSettingsController },
  SOUND_SETTINGS: { component: SoundSettingsController },
  ABOUT: { component: AboutController },
  FEEDBACK: { component: FeedbackController },
  CASES: { component: CasesView, preloader: CasesPreloader },
  CASE: { component: CaseView },
  CASE_JOB: { component: CaseJobView },
  FILES: { component: FilesController, preloader: FilesPreloader },
  COUNTER: { component: CounterController },
  KEYS: { component: KeysController, preloader: KeysPreloader },
  AGENDA: { component: AgendaController, preloader: AgendaPreloader },
  ZONES: { component: ZonesController, preloader: ZonesPreloader },
  ZONE: {
    component: ZoneView,
    // This entry has a function of its own where others name a preloader class, because here the
    // parameters decide whether anything is loaded. With `{ cached: true }` the promise is already
    // resolved and `ZonePreloader` isn't even looked up; with `cached` missing or false, `fetch`
    // gets the same parameters and its promise is passed on, so a failed fetch reaches whoever
    // called `preload`. The lookup has to stay inside the arrow function: the table is built when
    // the module is loaded, and a lookup at that moment would need the injector before start-up
    // had a chance to provide it.
    preload: (params) => (params.cached ? Promise.resolve() : service(ZonePreloader).fetch(params)),
  },
  ZONE_CASES: { component: CasesView },
  ZONE_CASE: { component: CaseView },
  ZONE_CASE_JOB: { component: CaseJobView },
  ZONE_FILES: { component: FilesController },
  ZONE_KEYS: { component: KeysController },
  ZONE_FORM: { component: FormController },
  ZONE_AGENDA: { component: AgendaController },
  ZONE_CHECKPOINTS: { component: CheckPointsController },
  ZONE_TIME_TRACK: { component: ZoneTimeTrackController },
  ZONE_INCIDENT: { component: IncidentController },
  ZONE_INCIDENT_FORM: { component: FormController },
  ZONE_TOURS: { component: ToursController },
  ZONE_TOUR: {
    component: TourController,
    preloader: UnfinishedTourPreloader,
  },
  ZONE_TOUR_FORM: { component: FormController },
  ZONE_TOUR_INCIDENT: { component: IncidentController },
  ZONE_TOUR_INCIDENT_FORM: { component: FormController },
  ZONE_TOUR_JOB_FORM: { component: FormController },
  ZONE_JOB_FORM: { component: FormController },
  ZONE_TOUR_JOBS: { component: JobsController },
  ZONE_MEMOS: { component: MemosController },
  ZONE_MEMO: { component: MemoController },
  ZONE_JOBS: { component: JobsController },
  ADMIN: { component: AdminView },
  ADMIN_TOURS_ZONES: { component: AdminTourListZonesView, preloader: ZonesPreloader },
  ADMIN_TOURS: { component: AdminToursView },
  ADMIN_TOUR_CREATE: { component: AdminTourEditView, preloader: ZonesPreloader },
  ADMIN_TOUR: { component: AdminTourView },
  ADMIN_TOUR_EDIT: { component: AdminTourEditView, preloader: ZonesPreloader },
  ADMIN_TOUR_POINT_BEACON_CREATE: { component: AdminBeaconView },
  ADMIN_TOUR_POINT_GEOFENCE_CREATE: { component: AdminCreateGeoFenceView },
  ADMIN_TOUR_POINT_CREATE: { component: AdminTourPointEditView },
  ADMIN_TOUR_POINT_CREATE_FROM_TAG: { component: AdminTourPointEditView },
  ADMIN_TOUR_POINT: { component: AdminTourPointView },
  ADMIN_TOUR_POINT_EDIT: { component: AdminTourPointEditView },
  ADMIN_ZONES: { component: AdminZonesController, preloader: ZonesPreloader },
  ADMIN_ADD_CHECKPOINT: { component: AdminAddCheckpointController },
  ADMIN_USERS: { component: AdminUsersController, preloader: AdminUsersPreloader },
  ADMIN_ASSIGN_CHECKPOINT_TO_USER: { component: AdminUserController, preloader: AdminUserPreloader },
  ADMIN_KEYS: { component: AdminKeysController, preloader: AdminKeysPreloader },
  ADMIN_ASSIGN_CHECKPOINT_TO_KEY: { component: AdminKeyController },
  ADMIN_READ_CHECKPOINT: { component: AdminReadCheckpointController },
  ADMIN_BEACON_ZONES: { component: AdminBeaconListZonesController, preloader: ZonesPreloader },
  ADMIN_BEACONS: { component: AdminBeaconView },
  ADMIN_SWAP_CHECKPOINT: { component: AdminSwapListZonesController, preloader: ZonesPreloader },
  ADMIN_SELECT_CHECKPOINT_FOR_SWAP: {
    component: AdminSwapCheckpointController,
    preloader: AdminSwapCheckPointsPreloader,
  },
  STYLE_GUIDE: { component: StyleGuideController },
  STYLE_GUIDE_FORM: { component: StyleGuideFormController },
  STYLE_GUIDE_LIST: { component: StyleGuideListController },
  STYLE_GUIDE_POPUP: { component: StyleGuidePopupController },
  STYLE_GUIDE_CARDS: { component: StyleGuideCardsView },
  STYLE_GUIDE_TABS: { component: StyleGuideTabsController },
  STYLE_GUIDE_BUTTONS: { component: StyleGuideButtonsController },
  STYLE_GUIDE_INFO_BOXES: { component: StyleGuideInfoBoxesController },
};

/**
 * Importing this module fills the table but registers nothing, so the screens are unknown to the
 * `Screens` service until this runs. It is the first of the start-up steps, ahead of
 * `startAppStatus`, which creates a service that waits for the first screen, and of
 * `startNavigation`. Keep it in front of them when the steps are rearranged. A screen that has a
 * preloader under one name doesn't get it under another: `CASES` brings `CasesPreloader`, while
 * `ZONE_CASES` shows the same `CasesView` without one, so a change to what a preloader fetches
 * doesn't carry over to the zone's variant.
 */
export function registerScreens(): void {
  // The whole table goes over in one call, so there is no order among the entries to look after.
  // The service is looked up here by its class, and the `SCREENS` token is tied to that class with
  // `useExisting`, which gives the same instance and not a second one. Code that asks by token
  // therefore meets the screens registered here.
  service(Screens).register(screens);
}
