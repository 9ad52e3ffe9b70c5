/*
 * Tells from the current navigation state whether an incident screen, or more narrowly one of its
 * forms, is showing; whether an incident is stored plays no part.
 */
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';

const FORMS = [State.ZONE_INCIDENT_FORM, State.ZONE_TOUR_INCIDENT_FORM];
const SCREENS = [State.ZONE_INCIDENT, State.ZONE_TOUR_INCIDENT, ...FORMS];

/** Then no scan leads anywhere: the incident would be lost. */
export function isWritingIncident(): boolean {
  return SCREENS.some((screen) => service(StateService).is(screen));
}

export function isIncidentForm(): boolean {
  return FORMS.some((screen) => service(StateService).is(screen));
}
