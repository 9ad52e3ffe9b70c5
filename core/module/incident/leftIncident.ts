import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

/**
 * Start-up step. An app that dies while an incident is saved may leave its photos behind. When the session is not
 * restored either, they follow at the user's next login.
 */
export function startIncidents(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => void finishLeftIncident());
}

async function finishLeftIncident(): Promise<void> {
  const { saved } = new IncidentDraftStorage();
  if (saved && (await service(IncidentDAO).finishSaved(saved))) service(ToastService).showShortToast('INCIDENT_SAVED');
}
