import { FeedbackController } from 'core/module/feedback/ui/view/FeedbackController';
import { LoginController } from 'core/module/login/view/LoginController';
import { PasswordController } from 'core/module/password/view/PasswordController';
import { StartController } from 'core/module/start/StartController';
import { ScreenParts } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';

/** The component and the preload step of each screen. A screen without a line here is still to come. */
const screens: Partial<Record<StateName, ScreenParts>> = {
  LOGIN: { component: LoginController },
  CHANGE_PASSWORD: { component: PasswordController },
  HELP_FEEDBACK: { component: FeedbackController },
  START: { component: StartController },
  FEEDBACK: { component: FeedbackController },
};

export function registerScreens(): void {
  service(Screens).register(screens);
}
