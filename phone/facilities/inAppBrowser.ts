import { later } from 'phone/bridge/browser';
import { place } from 'phone/bridge/place';
import { leaveApp } from 'phone/screen/front';
import { ask } from 'phone/screen/ask';

interface OpenedPage {
  url: string;
  /** `_blank` is shown above the app, `_system` is handed to whichever app the phone has for it. */
  target: string;
  options: string;
}

/** Pages shown in the app, and addresses handed to the system. Gives the list of both. */
export function inAppBrowser(): OpenedPage[] {
  const opened: OpenedPage[] = [];
  place('cordova.InAppBrowser.open', (url: string, target = '_self', options = '') => {
    opened.push({ url, target, options });
    later(() => {
      if (target === '_system') leaveApp('Opened outside the app', url);
      else ask({ title: 'A page in the app', text: url, choices: { Done: true } });
    });
  });
  return opened;
}
