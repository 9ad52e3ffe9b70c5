import { permissions } from 'phone/permissions/phonePermissions';
import { ask } from 'phone/screen/ask';

/** What the app wants the service to say, on Android and on an iPhone. */
export interface BackgroundTexts {
  backgroundPermissionRationale?: Record<'title' | 'message' | 'positiveAction' | 'negativeAction', string>;
  locationAuthorizationAlert?: Record<
    'titleWhenNotEnabled' | 'instructions' | 'settingsButton' | 'cancelButton',
    string
  >;
}

const PLACES: Record<string, string> = {
  '{applicationName}': 'Quillmaren',
  '{backgroundPermissionOptionLabel}': 'Allow all the time',
};

/** The service's own dialog for a user who allows his position only while he uses the app. */
export async function askForBackground(texts: BackgroundTexts): Promise<void> {
  const { backgroundPermissionRationale: android, locationAuthorizationAlert: iPhone } = texts;
  if (permissions.get('location') !== 'whileInUse' || !(android || iPhone)) return;
  const filled = (text = '') => text.replace(/\{\w+\}/g, (place) => PLACES[place] ?? place);
  const { answer } = ask({
    title: filled(android?.title ?? iPhone?.titleWhenNotEnabled),
    text: filled(android?.message ?? iPhone?.instructions),
    choices: {
      [filled(android?.positiveAction ?? iPhone?.settingsButton)]: true,
      [filled(android?.negativeAction ?? iPhone?.cancelButton)]: false,
    },
  });
  if (await answer) permissions.set({ location: 'granted' });
}
