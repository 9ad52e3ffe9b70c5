import { InjectionToken } from '@angular/core';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';

/**
 * What the features that the user has need of the phone. Asked at each login; the list is complete when it is checked for
 * the first time, because what the phone has may not be known before.
 */
export const SETUP_GROUPS = new InjectionToken<() => () => DependencyGroup[]>('what the phone has to be set up for');
