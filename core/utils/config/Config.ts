import { Injectable } from '@angular/core';
import * as _ from 'core/utils/_';
import { AppConfig } from 'core/utils/config/AppConfig';
import { StageConfig } from 'core/utils/config/StageConfig';
import { undeclaredKeys } from 'core/utils/config/undeclaredKeys';
import { optionalService } from 'core/utils/service';
import { DEBUG_STORAGE } from 'core/utils/tokens/DEBUG_STORAGE';
import { LOG } from 'core/utils/tokens/LOG';

/** In the page's address: the app is driven by a test of its screens. */
const AUTOMATION = '?automation=1';

/** Holds the active configuration. Read it when a value is needed: the developer tools change it while the app runs. */
@Injectable({ providedIn: 'root' })
export class Config {
  private active?: StageConfig;

  /** Built at the first use. Whatever reads it meanwhile, the log above all, sees the values of the build. */
  get stage(): StageConfig {
    if (!this.active) {
      this.active = new StageConfig(_.cloneDeep(AppConfig));
      this.applyOverrides(this.active);
      if (this.active.debug) this.prepareDevelopment();
    }
    return this.active;
  }

  private applyOverrides(stage: StageConfig): void {
    try {
      const overrides = optionalService(DEBUG_STORAGE)?.getConfig();
      if (overrides === null || overrides === undefined) return;
      if (!fits(overrides, stage)) throw new Error('It does not have the shape of the configuration');
      _.merge(stage, overrides);
      stage.dev.changedOnLogin = true;
    } catch (error) {
      // The app must start all the same, and with values that make sense.
      optionalService(LOG)?.error('The stored configuration is damaged and was ignored', error);
    }
  }

  private prepareDevelopment(): void {
    if (location.href.includes(AUTOMATION)) this.active = automationStage();

    const undeclared = undeclaredKeys(AppConfig, new StageConfig());
    if (!undeclared.length) return;
    const line = '='.repeat(50);
    const keys = undeclared.map((key) => `* ${key}`);
    console.warn(['', '', line, 'Unknown config properties:', '', ...keys, line, '', ''].join('\n'));
  }
}

function automationStage(): StageConfig {
  return new StageConfig({
    debug: true,
    api: 'http://127.0.0.1:1000/',
    googleApiKey: AppConfig.googleApiKey,
    cleanupLogAfterHours: 0,
    session: { persist: false },
    dev: {
      teams: { enabled: false },
      enable: { consoleLog: true, styleGuide: false },
      mock: { language: 'GERMAN' },
    },
  });
}

/** Whether there is a record wherever the configuration has one, so that every reader finds its way. */
function fits(overrides: unknown, stage: object): overrides is Record<string, unknown> {
  if (!_.isPlainObject(overrides)) return false;
  return Object.entries(stage).every(([key, declared]: [string, unknown]) => {
    const value: unknown = overrides[key];
    if (value === undefined || typeof declared !== 'object' || declared === null) return true;
    return Array.isArray(declared) ? Array.isArray(value) : fits(value, declared);
  });
}
