import { LoginController } from 'core/module/login/view/LoginController';
import { ScreenParts } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';

/** The component and the preload step of each screen. A screen without a line here is still to come. */
const screens: Partial<Record<StateName, ScreenParts>> = {
  LOGIN: { component: LoginController },
};

export function registerScreens(): void {
  service(Screens).register(screens);
}
