import {
  ErrorHandler,
  Injector,
  inject,
  provideAppInitializer,
  provideBrowserGlobalErrorListeners,
  provideZoneChangeDetection,
} from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { PopoverController } from '@ionic/angular';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize } from '@ionic/core/components';
import { configurationSteps } from 'core/start/configuration';
import { startupSteps } from 'core/start/startup';
import { serviceTokens } from 'core/start/tokens';
import { AlreadyOpen } from 'core/utils/bootstrap/AlreadyOpen';
import { Bootstrap } from 'core/utils/bootstrap/Bootstrap';
import { isOnlyTab } from 'core/utils/bootstrap/onlyTab';
import { Screens } from 'core/utils/navigation/Screens';
import { service, useInjector } from 'core/utils/service';
import { restoreRecords } from 'core/utils/storage/recordCopies';

/** A screen reader starts in the content of a new screen. */
const ionic = { hardwareBackButton: true, focusManagerPriority: ['content' as const] };

const elements = [
  provideBrowserGlobalErrorListeners(),
  provideZoneChangeDetection({ eventCoalescing: true }),
  { provide: ConfigToken, useValue: ionic },
  provideAppInitializer(() => {
    document.documentElement.classList.add('ion-ce');
    initialize(ionic);
  }),
];

const app = [
  AngularDelegate,
  PopoverController,
  ...serviceTokens,
  provideAppInitializer(() => {
    useInjector(inject(Injector));
    for (const step of startupSteps) runStep(step);
  }),
];

/** Runs a late listener at once. */
function bridgeIsReady(): Promise<unknown> {
  return new Promise((resolve) => {
    if (window.cordova) document.addEventListener('deviceready', resolve, { once: true });
    else resolve(undefined);
  });
}

async function start(): Promise<void> {
  const recordsAreBack = restoreRecords();
  for (const configure of configurationSteps) configure();
  await bridgeIsReady(); // the steps below find the phone ready
  await recordsAreBack; // and every record as it was written last

  if (await isOnlyTab()) {
    await bootstrapApplication(Bootstrap, { providers: [...elements, ...app] });
    await service(Screens).firstScreenShown;
  } else {
    await bootstrapApplication(AlreadyOpen, { providers: elements });
  }
  document.getElementById('splash')?.remove();
}

/** One feature that fails to start must not keep the others, an alarm among them, from starting. */
function runStep(step: () => void): void {
  try {
    step();
  } catch (error) {
    service(ErrorHandler).handleError(error);
  }
}

// After this script and not within it: the first stack trace taken there, for a logged error or a developer tool, makes
// the browser read the whole script once more.
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', () => void start());
else queueMicrotask(() => void start());
