import { TestBed } from '@angular/core/testing';
import { endWork, GUARD, PATIENCE, restart, startWork } from 'core/module/testing/guardAtWork';
import { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { IncidentForm } from 'core/module/incident/IncidentForm';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import { IncidentController } from 'core/module/incident/ui/IncidentController';
import { UploadIncidentImageTicketLineSpot } from 'core/module/incident/UploadIncidentImageTicketLineSpot';
import { startIncidents } from 'core/module/incident/leftIncident';
import { OpenWork } from 'core/module/login/OpenWork';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import type { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import { Tour } from 'core/module/task/tour/Tour';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';
import { Image } from 'core/utils/camera/Image';
import { HookService } from 'core/utils/HookService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';
import { ToastService } from 'core/utils/toast/ToastService';
import type { DevServer } from 'server/DevServer';

const WAREHOUSE = 11;
const TOUR = 301;
const DAY_MS = 24 * 60 * 60 * 1000;
const never = new Promise<never>(() => undefined);

let server: DevServer;

const site = () => service(ZoneDAO).getCurrent()!;
const typeOf = (wanted: number) => site().incidentTypes.find(({ id }) => id === wanted);
const onTour = () => {
  const tour = site().tours!.tasks.find(({ id }) => id === TOUR) as Tour;
  const tourpoint = tour.tourpoints[1];
  return { zone: site(), tour, tourpoint, checkpoint: tourpoint.checkpoint };
};
const queued = () => service(SyncService).getQueuedRequests();

beforeEach(async () => {
  server = await startWork();
  await service(ZoneDAO).get({ id: WAREHOUSE }, never);
  Object.assign(service(Platform), { isBrowser: false }); // which sends no photos
});

afterEach(() => endWork(server));

describe('An incident', () => {
  it('survives a kill of the app as it was written', async () => {
    const storage = service(IncidentSessionStorage);
    const incident = new Incident({ zone: site(), type: typeOf(601), isTimeChosen: true });
    await storage.set(incident);
    Object.assign(incident, {
      message: 'Gate open',
      time: '03:15',
      date: '2026-01-02',
      attachedPicturePaths: ['a.jpg'],
    });
    await storage.update();
    await restart();
    const { zone, type, ...written } = storage.get()!;
    expect(storage.get()).not.toBe(incident);
    expect([zone, type]).toEqual([site(), typeOf(601)]);
    expect(written).toMatchObject({ message: 'Gate open', time: '03:15', date: '2026-01-02', isTimeChosen: true });
    expect(written.attachedPicturePaths).toEqual(['a.jpg']);
    await storage.unset();
    await restart();
    expect(storage.get()).toBeUndefined();
  });

  it.each([
    { written: {}, sent: { notes: '', amount: 1, hasMedia: false } },
    { written: { amount: null, isTimeChosen: true }, sent: { date: new Date('2026-01-02T03:15').toISOString() } },
    { written: { checkpoint: { id: 5 }, tourpoint: new TourPoint({ id: 7 }) }, sent: { tourpointId: 7 } },
    { written: { checkpoint: { id: 5 } }, sent: { scannableId: 5 } },
  ])('with $written is sent as $sent', async ({ written, sent }) => {
    server.fail({ kind: 'disconnect' });
    const moment = { date: '2026-01-02', time: '03:15' };
    const incident = new Incident({ zone: site(), type: typeOf(601), ...moment, ...(written as object) });
    await service(IncidentDAO).saveIncident(incident);
    const [{ data }] = await queued();
    const all = { notes: '', amount: 1, hasMedia: false, zoneId: WAREHOUSE, occurrenceTypeId: 601, ...sent };
    expect(JSON.parse(JSON.stringify(data))).toEqual(all);
  });

  it('gets its photos in their order, and those of its form, once the server knows it', async () => {
    const mend = server.fail({ kind: 'disconnect' });
    const incident = new Incident({
      zone: site(),
      type: typeOf(604),
      attachedPicturePaths: ['1.jpg', '2.jpg', '3.jpg'],
    });
    await service(IncidentSessionStorage).set(incident);
    const form = TestBed.runInInjectionContext(() => new IncidentForm());
    form.open();
    const [picture, text] = [7019, 7017].map((id) => form.formCase!.fieldCases!.find(({ field }) => field!.id === id)!);
    picture.answer(new Image({ path: 'form.jpg' }));
    text.answer('The lock is broken');
    expect(await form.submit()).toBe('INCIDENT_SAVED');
    expect(service(IncidentSessionStorage).get()).toBeUndefined();
    mend();
    service(HookService).execute('LOGIN_VALID'); // without the pause after a failure

    const uploads = async () => {
      return (await queued()).map(({ url, data }) => [data?.['file'], url!.split('/api/')[1], data?.['totalAmount']]);
    };
    await vi.waitFor(async () => expect(String(await uploads())).not.toMatch(/[{]|incidents/), PATIENCE);
    const { id, formCase, created } = server.company.incidents.at(-1)!;
    expect(created).toMatch(/:00.000Z$/); // the moment that the user saw
    const field = (wanted: number) => formCase!.fields.find(({ fieldId }) => fieldId === wanted)!;
    expect(field(7017).value).toBe('The lock is broken');
    expect(await uploads()).toEqual([
      ['form.jpg', `formcase/${formCase!.id}/formfieldcase/${field(7019).id}/image`, undefined],
      ...['1.jpg', '2.jpg', '3.jpg'].map((path) => [path, `incident/${id}/files`, 3]),
    ]);
  });

  it('that was in the queue when the app died is not sent a second time, and gets the photos that were missing', async () => {
    server.fail({ kind: 'disconnect' });
    const storage = service(IncidentSessionStorage);
    const attachedPicturePaths = ['1.jpg', '2.jpg'];
    const requestId = 'once';
    await storage.set(new Incident({ zone: site(), type: typeOf(601), attachedPicturePaths, requestId }));
    expect(await service(IncidentDAO).finishSaved(storage.get()!)).toBe(false);

    const take = vi.spyOn(UploadIncidentImageTicketLineSpot.prototype, 'take');
    take.mockReturnValueOnce(never);
    void service(IncidentDAO).saveIncident(storage.get()!);
    await vi.waitFor(async () => expect(await queued()).toHaveLength(2), PATIENCE);
    await restart();
    vi.spyOn(service(StateService), 'getState').mockReturnValue(State.ZONE_INCIDENT); // it comes back to the screen
    const goBack = vi.spyOn(service(StateService), 'goBack').mockResolvedValue();
    service(IncidentExit);
    for (const hook of ['LOGIN_VALID', 'LOGIN_COMPLETE'] as const) service(HookService).execute(hook);
    await vi.waitFor(() => expect(goBack).toHaveBeenCalledWith({ fast: true, steps: 1 }), PATIENCE);
    expect(storage.get()).toBeUndefined();
    const urls = (await queued()).map(({ url }) => url!.split('/api/')[1]);
    expect(urls).toEqual(['incidents', ...attachedPicturePaths.map(() => 'incident/{incidentCaseId}/files')]);
    expect(take).toHaveBeenCalledTimes(attachedPicturePaths.length + 1); // the second photo was there
  });

  it('that is being saved when the session expires is in the queue with all its photos, and not offered again', async () => {
    server.fail({ kind: 'disconnect' });
    vi.spyOn(service(StateService), 'getState').mockReturnValue(State.ZONE_INCIDENT);
    service(IncidentExit);
    const drafts = new IncidentDraftStorage();
    const incident = new Incident({ zone: site(), attachedPicturePaths: ['1.jpg', '2.jpg'], requestId: 'once' });
    await service(IncidentSessionStorage).set(incident);
    let isKept: boolean | undefined;
    const take = vi.spyOn(UploadIncidentImageTicketLineSpot.prototype, 'take');
    take.mockImplementationOnce(async function (this: UploadIncidentImageTicketLineSpot) {
      await this.onResolve();
      service(HookService).execute('BEFORE_LOGOUT');
      isKept = !!drafts.get();
      service(HookService).execute('RESET_APP');
    });
    await service(IncidentDAO).saveIncident(incident);
    expect([isKept, drafts.get()]).toEqual([true, undefined]);
    service(HookService).execute('LOGIN_VALID');
    expect((await queued()).map(({ options }) => options?.description.type)).toEqual([
      'TRACK_INCIDENT',
      'INCIDENT_IMAGE',
      'INCIDENT_IMAGE',
    ]);
  });

  it('without photos that has arrived when the app died is not sent a second time either', async () => {
    const incident = new Incident({ zone: site(), type: typeOf(601), requestId: 'arrived' });
    const known = server.company.incidents.length;
    await service(IncidentDAO).saveIncident(incident);
    await vi.waitFor(async () => expect(await queued()).toEqual([]), PATIENCE);
    expect(server.company.incidents).toHaveLength(known + 1);
    service(HookService).execute('LOGIN_VALID');
    expect(await service(IncidentDAO).finishSaved(incident)).toBe(true);
  });

  it('whose form was open when the session expired comes back with its entries', () => {
    const drafts = new IncidentDraftStorage();
    const type = typeOf(604);
    const formCase = service(FormCaseDAO).createCase(type!.form!);
    const entryOf = (one: FormCase) => one.fieldCases!.find(({ field }) => field!.id === 7017)!;
    entryOf(formCase).answer('The lock is broken');
    drafts.keep(new Incident({ zone: site(), type, formCase }), site().id);
    const draft = drafts.take(site())!;
    expect(draft.type).toBe(type);
    expect(service(FormCaseDAO).mapOut(draft.formCase!)).toEqual(service(FormCaseDAO).mapOut(formCase));
    expect(entryOf(draft.formCase!).value).toBe('The lock is broken');
    expect(drafts.take(site())).toBeUndefined();
  });

  it('that a session has left behind waits for its author for three days, or a shift when nothing stands in it', () => {
    const drafts = new IncidentDraftStorage();
    const waits = (fields: Partial<Incident>, days: number) => {
      drafts.keep(new Incident({ zone: site(), ...fields }), site().id, Date.now() - days * DAY_MS);
      return !!drafts.take(site());
    };
    const written = [{ message: 'Fence cut' }, { attachedPicturePaths: ['a.jpg'] }];
    for (const fields of written)
      expect([0.6, 2.9, 3.1].map((days) => waits(fields, days))).toEqual([true, true, false]);
    expect([0.4, 0.6].map((days) => waits({ checkpoint: new Tag({ id: 21 }) }, days))).toEqual([true, false]);
  });

  it('moves to the tag that is scanned, but not to the exit where its author is logged out', () => {
    const screen = TestBed.createComponent(IncidentController).componentInstance;
    screen.beforeEnter();
    const isWrittenAfter = (tag: Partial<Tag>) => {
      service(HookService).execute('CHECKPOINT_SCAN', new Tag({ id: 9, name: 'Exit', ...tag }));
      return service(IncidentExit).isWritten(screen.incident);
    };
    expect(isWrittenAfter({ functions: { logout: true } })).toBe(false);
    expect(isWrittenAfter({})).toBe(true);
    screen.beforeLeave();
  });

  it('waits at its site when the session is not restored, unless nothing was written', async () => {
    const storage = service(IncidentSessionStorage);
    const lose = async () => {
      const stored = await service(SessionSerializer).read();
      service(OpenWork).keep({ ...stored, user: { id: GUARD } }, Date.now());
      return new IncidentDraftStorage().take(site());
    };
    const incident = new Incident({ zone: site(), requestId: 'once' });
    incident.begunAs = service(IncidentExit).hashOf(incident);
    await storage.set(incident);
    expect(await lose()).toBeUndefined();
    const written = { message: 'Gate open', attachedPicturePaths: ['a.jpg'] };
    const place = onTour();
    Object.assign(incident, { type: typeOf(601), ...written, ...place });
    await storage.update();
    const { zone, checkpoint, ...draft } = (await lose())!;
    expect(draft).toMatchObject({ ...written, amount: 1 });
    expect([draft.type, draft.tour, draft.tourpoint]).toEqual([typeOf(601), place.tour, place.tourpoint]);
    expect([zone!.name, checkpoint!.name]).toEqual([site().name, place.checkpoint!.name]);
  });

  it.each([
    {
      where: 'at a point of a tour',
      at: onTour,
      sent: { zoneId: WAREHOUSE, tourId: TOUR, tourpointId: 3012 },
    },
    {
      where: 'at another site, to which a beacon has led',
      at: () => ({ zone: new Zone({ id: 21, name: 'Office' }), checkpoint: new Tag({ id: 2101, name: 'Door' }) }),
      sent: { zoneId: 21, scannableId: 2101 },
    },
    { where: 'at no checkpoint', at: () => ({ zone: site() }), sent: { zoneId: WAREHOUSE } },
  ])('written $where arrives from there, also after an expired session', async ({ at, sent }) => {
    server.fail({ kind: 'disconnect' });
    const written = new Incident({ ...at(), message: 'Gate open' });
    const { checkpoint, zone } = written;
    new IncidentDraftStorage().keep(written, site().id);
    const elsewhere = {
      tour: new Tour({ id: 1 }),
      checkpoint: new Tag({ id: 2 }),
      tourpoint: new TourPoint({ id: 3 }),
    };
    const incident = new Incident({ zone: site(), ...elsewhere, ...new IncidentDraftStorage().take(site()) });
    expect([incident.checkpoint?.name, incident.zone?.name]).toEqual([checkpoint?.name, zone!.name]);
    await service(IncidentDAO).saveIncident(incident);
    const [{ data }] = await queued();
    const places = ['zoneId', 'tourId', 'tourpointId', 'scannableId'];
    expect(_.pickBy(data!, (value, key) => places.includes(key) && value !== undefined)).toEqual(sent);
  });

  it('whose photos were left behind when the app died gets them at the next login, wherever that leads', async () => {
    server.fail({ kind: 'disconnect' });
    startIncidents();
    const toast = vi.spyOn(service(ToastService), 'showShortToast').mockImplementation(() => undefined);
    const logIn = () => service(HookService).execute('LOGIN_COMPLETE');
    const attachedPicturePaths = ['1.jpg', '2.jpg'];
    const incident = new Incident({ zone: site(), type: typeOf(601), attachedPicturePaths, requestId: 'once' });
    await service(IncidentSessionStorage).set(incident);
    const stored = await service(SessionSerializer).read();
    const loseSession = () => service(OpenWork).keep({ ...stored, user: { id: GUARD } }, Date.now() - DAY_MS);
    loseSession();
    logIn(); // it was not saved, and goes on waiting
    const take = vi.spyOn(UploadIncidentImageTicketLineSpot.prototype, 'take');
    take.mockReturnValueOnce(never).mockReturnValueOnce(never);
    void service(IncidentDAO).saveIncident(incident);
    await vi.waitFor(async () => expect(await queued()).toHaveLength(1), PATIENCE);
    expect([toast.mock.calls, new IncidentDraftStorage().get()]).toEqual([[], expect.anything()]);

    const another = new Incident({ zone: site(), requestId: 'next' });
    await service(IncidentSessionStorage).set(another);
    logIn();
    await vi.waitFor(() => expect(toast.mock.calls).toEqual([['INCIDENT_SAVED']]), PATIENCE);
    const urls = (await queued()).map(({ url }) => url!.split('/api/')[1]);
    expect(urls).toEqual(['incidents', ...attachedPicturePaths.map(() => 'incident/{incidentCaseId}/files')]);
    expect(new IncidentDraftStorage().get()).toBeUndefined();
    expect(service(IncidentSessionStorage).get()).toBe(another);
  });

  it('that was in the queue when its session ended is not offered to be sent once more', async () => {
    server.fail({ kind: 'disconnect' });
    vi.spyOn(service(StateService), 'getState').mockReturnValue(State.ZONE_INCIDENT);
    const goBack = vi.spyOn(service(StateService), 'goBack').mockResolvedValue();
    const storage = service(IncidentSessionStorage);
    const written = { type: typeOf(601), message: 'Gate open', attachedPicturePaths: ['a.jpg'] };
    const incident = new Incident({ zone: site(), requestId: 'once', ...written });
    await storage.set(incident);
    service(IncidentExit);
    vi.spyOn(UploadIncidentImageTicketLineSpot.prototype, 'take').mockImplementationOnce(() => {
      service(HookService).execute('BEFORE_LOGOUT'); // the server's answer to the incident: an expired session
      return never;
    });
    void service(IncidentDAO).saveIncident(incident);
    await vi.waitFor(() => expect(new IncidentDraftStorage().get()).toBeDefined(), PATIENCE);

    await storage.set(new Incident({ zone: site(), requestId: 'new', ...new IncidentDraftStorage().take(site()) }));
    await service(IncidentExit).leaveSaved();
    expect(goBack).toHaveBeenCalledOnce();
    const urls = (await queued()).map(({ url }) => url!.split('/api/')[1]);
    expect(urls).toEqual(['incidents', 'incident/{incidentCaseId}/files']);
  });

  it('that is discarded after a logout tag has failed does not come back', async () => {
    vi.spyOn(service(StateService), 'getState').mockReturnValue(State.ZONE_INCIDENT);
    const confirm = vi.spyOn(service(PopupService), 'confirm').mockResolvedValue(false);
    const [exit, drafts] = [service(IncidentExit), new IncidentDraftStorage()];
    const incident = new Incident({ zone: site(), requestId: 'once' });
    incident.begunAs = exit.hashOf(incident);
    await service(IncidentSessionStorage).set(incident);
    const isKeptAfterLeaving = async (message: string) => {
      incident.message = 'Gate open';
      exit.keep();
      incident.message = message;
      await exit.mayLeave();
      return !!drafts.get();
    };
    expect(await isKeptAfterLeaving('Gate open')).toBe(true); // he stays
    confirm.mockResolvedValue(true);
    expect(await isKeptAfterLeaving('Gate open')).toBe(false);
    expect(await isKeptAfterLeaving('')).toBe(false); // nothing was left to ask about
  });

  it('whose id was stored by an older version gets its photos, too', async () => {
    server.fail({ kind: 'disconnect' });
    const ticket = new RequestTicket({ $reqId: 'older' });
    const spot = new UploadIncidentImageTicketLineSpot({ ticket, picturePath: '1.jpg', totalPictureAmount: 1 });
    await spot.resolve(77);
    expect((await queued()).map(({ url }) => url!.split('/api/')[1])).toEqual(['incident/77/files']);
  });
});
