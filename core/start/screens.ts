import { FeedbackController } from 'core/module/feedback/ui/view/FeedbackController';
import { LoginController } from 'core/module/login/view/LoginController';
import { OfflineModeController } from 'core/module/offlineMode/view/OfflineModeController';
import { PasswordController } from 'core/module/password/view/PasswordController';
import { CheckPointsController } from 'core/module/scannable/checkpoint/ui/CheckPointsController';
import { StartController } from 'core/module/start/StartController';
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

/** The component and the preload step of each screen. A screen without a line here is still to come. */
const screens: Partial<Record<StateName, ScreenParts>> = {
  LOGIN: { component: LoginController },
  OFFLINE_MODE: { component: OfflineModeController },
  TIME_CLOCK: { component: TimeClockController },
  TIME_CLOCK_CONTROLS: { component: TimeClockEditorController },
  CHANGE_PASSWORD: { component: PasswordController },
  HELP_FEEDBACK: { component: FeedbackController },
  START: { component: StartController },
  TIME_TRACK: { component: WorkTimeTrackController },
  FEEDBACK: { component: FeedbackController },
  ZONES: { component: ZonesController, preloader: ZonesPreloader },
  ZONE: {
    component: ZoneView,
    preload: (params) => (params.cached ? Promise.resolve() : service(ZonePreloader).fetch(params)),
  },
  ZONE_CHECKPOINTS: { component: CheckPointsController },
  ZONE_TIME_TRACK: { component: ZoneTimeTrackController },
  ZONE_TOURS: { component: ToursController },
  ZONE_TOUR: {
    component: TourController,
    preloader: UnfinishedTourPreloader,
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

export function registerScreens(): void {
  service(Screens).register(screens);
}
