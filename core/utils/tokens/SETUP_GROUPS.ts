import { InjectionToken } from '@angular/core';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';

/** What the features that the user has need of the phone. Made anew for each login. */
export const SETUP_GROUPS = new InjectionToken<() => DependencyGroup[]>('what the phone has to be set up for');
