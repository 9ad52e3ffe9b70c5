/*
 * Checks how an absence reads in a time zone, and how `AbsenceDAO` keeps its list and its requests
 * right when answers fail, get lost or come late. The tests of the guard run against a server that
 * is started for each of them and cut down to two absences, 981 and 982. A test tells the server
 * what to spoil, calls the DAO, and compares what the server holds with what the DAO lists. The
 * zone is stubbed before dates are made, because they follow the local clock.
 */
import { Absence } from 'core/module/absences/Absence';
import { AbsenceBroker } from 'core/module/absences/AbsenceBroker';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceMapper } from 'core/module/absences/AbsenceMapper';
import type { Absences } from 'core/module/absences/AbsenceSessionStorage';
import { AbsenceType } from 'core/module/absences/AbsenceType';
import { durationText, periodText } from 'core/module/absences/ui/absenceTexts';
import { PartBroker } from 'core/module/parts/PartBroker';
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { Image } from 'core/utils/camera/Image';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { service } from 'core/utils/service';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { Serializer } from 'core/utils/storage/Serializer';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { useLanguage } from 'core/utils/translation/translate';
import type { DevServer } from 'server/DevServer';

beforeEach(() => useLanguage('en_us'));
afterEach(() => void vi.unstubAllEnvs());

const record = {
  id: 1,
  absenceType: { id: 971, name: 'Leave', color: '#99ff66', category: { name: 'VACATION' } },
} as const;

// Berlin is one hour ahead of UTC before the change and two after it: the 27th begins at 23:00 UTC
// on the 26th, the 29th at 22:00 on the 28th. A whole day keeps its date in both zones, while a
// part of a day is converted, so 04:00 UTC reads 06:00 in Berlin and 00:00 in New York. The 31
// seconds are gone because the mapper keeps hours and minutes only.
it.each([
  // The clocks of Berlin go ahead on 28 March 2027.
  [
    'Europe/Berlin',
    true,
    '2027-03-27T00:00:00',
    '2027-03-28T00:00:00',
    '27.03.2027 – 28.03.2027',
    '2027-03-26T23:00:00',
  ],
  ['Europe/Berlin', true, '2027-03-29T00:00:00', '2027-03-29T00:00:00', '29.03.2027', '2027-03-28T22:00:00'],
  ['America/New_York', true, '2027-03-29T00:00:00', '2027-03-29T00:00:00', '29.03.2027', '2027-03-29T04:00:00'],
  [
    'Europe/Berlin',
    false,
    '2027-03-27T21:00:31',
    '2027-03-28T04:00:00.000Z',
    '27.03.2027, 22:00 – 28.03.2027, 06:00',
    '2027-03-27T21:00:00',
  ],
  [
    'America/New_York',
    false,
    '2027-03-27T21:00:00',
    '2027-03-28T04:00:00',
    '27.03.2027, 17:00 – 28.03.2027, 00:00',
    '2027-03-27T21:00:00',
  ],
])('in %s an absence (whole days: %s) from %s to %s reads %s', (zone, whole_day, start, end, text, iso) => {
  vi.stubEnv('TZ', zone);
  const absence = service(AbsenceMapper).map({ ...record, whole_day, start, end, durationDays: 0.5 });
  // The mapper passes no `iso`: the absence derives it from date and time in the stubbed zone.
  expect([periodText(absence), absence.start.iso]).toEqual([text, iso]);
  expect(durationText(absence)).toBe('0.5 days');
  expect(absence.type).toMatchObject({ category: 'VACATION', color: '#FFFFFF', backgroundColor: '#99ff66' });
});

describe('The absences of a guard', () => {
  let server: DevServer;
  let absences: AbsenceDAO;
  const ids = () => absences.list().entries?.map(({ id }) => id);
  // Without `iso`, which the absence works out: 11:00 in Berlin is 10:00 UTC on the 26th and 09:00
  // UTC on the 29th.
  const times = (day: string) => ({ date: `2027-03-${day}`, time: '11:00' });
  const request = (first: string, last: string, more: Partial<Absence> = {}) =>
    new Absence({ type: new AbsenceType({ id: 971 }), start: times(first), end: times(last), wholeDay: true, ...more });

  beforeEach(async () => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    server = await startWork();
    server.company.absences.splice(2);
    absences = service(AbsenceDAO);
  });

  afterEach(() => endWork(server));

  it('stay as they were when a part of the answer is missing, also on the phone', async () => {
    const record = await absences.fetch();
    expect(record.summary).toMatchObject({ days: 30 });
    expect(ids()).toEqual([981, 982]);
    await absences.fetchPart(record.entries![0], 'comments');
    server.company.absences.pop();
    // The list still arrives, now without 982, and only the summary fails. The two are stored
    // together or not at all, so 982 has to stay.
    server.fail({ kind: 'internalError', route: 'myabsences/summary' });
    await expect(absences.refresh()).rejects.toBeDefined();
    expect(await absences.fetch()).toBe(record);
    expect(ids()).toEqual([981, 982]);

    // The stored copy is read in another zone. If `iso` were derived again on loading, the same
    // wall time would become an instant hours later, and the starts would differ.
    vi.stubEnv('TZ', 'America/New_York');
    // The DAO does not wait until the list is written, so the test has to.
    await vi.waitFor(async () => {
      const { entries } = (await service(SessionSerializer).load())['absence'] as Absences;
      expect(entries?.[0].comments).toHaveLength(1);
      expect(entries![0]).toBeInstanceOf(Absence);
      expect(entries!.map(({ start }) => start)).toEqual(record.entries!.map(({ start }) => start));
    }, PATIENCE);
    server.recover();
    await absences.fetch();
    expect(ids()).toEqual([981]);
    // The record is the same object with new entries; `keepParts` has carried the comments over to
    // the new 981.
    expect(record.entries![0].comments).toHaveLength(1);
  });

  it('are listed also for somebody who is not entitled to leave', async () => {
    server.fail({ kind: 'status', status: 200, body: { status: 100, result: {} }, route: 'myabsences/summary' });
    const { summary } = await absences.fetch();
    expect([ids(), summary?.days]).toEqual([[981, 982], undefined]);
  });

  it('cost the same when the clocks change, and are saved as the guard has picked them', async () => {
    const long = request('26', '29', { notes: 'Home', attachments: [new Image({ path: 'file:///photo.jpg' })] });
    expect(await absences.simulate(long)).toEqual({ durationDays: 2, holidays: [] });
    await absences.submit(long);
    const saved = server.company.absences.at(-1)!;
    // Picked at 11:00, but a whole day is saved as its date with midnight.
    expect(saved).toMatchObject({
      id: long.id,
      start: '2027-03-26T00:00:00',
      end: '2027-03-29T00:00:00',
      notes: 'Home',
    });
    expect(absences.find(long.id)).toMatchObject({ duration: { days: 2 }, status: 'waiting_for_approval' });
    // This copy has come back through the mapper: it runs from 23:00 UTC on the 25th to 22:00 UTC
    // on the 28th, 71 hours instead of 72, and must still cost 2 days.
    expect(await absences.simulate(absences.find(long.id)!)).toMatchObject({ durationDays: 2 });
    // Its photo is on the way, whatever is loaded meanwhile.
    await absences.fetchPart(absences.find(long.id)!, 'files');
    expect(absences.find(long.id)!.files).toHaveLength(1);

    await absences.edit(Object.assign(long, { wholeDay: false }));
    expect(saved).toMatchObject({ start: '2027-03-26T10:00:00.000Z', end: '2027-03-29T09:00:00.000Z' });
  });

  it.each([
    ['that the server has made are found again', 'lostAnswer', 0],
    ['that never arrived are asked for anew', 'disconnect', 1],
  ] as const)('%s after a lost answer, with their photo and what was changed since', async (_what, kind, more) => {
    // A rejected absence of the same type and days, which the phone has listed before the request.
    // It must not be taken for the new one.
    const sameDays = { start: '2027-03-26T00:00:00', end: '2027-03-26T00:00:00', status: 'REJECTED' } as const;
    Object.assign(server.company.absences[0], sameDays, { typeId: 971 });
    await absences.fetch();
    const upload = vi.spyOn(service(PartBroker), 'uploadImage');
    const form = request('26', '26', { notes: 'Flu', attachments: [new Image({ path: 'file:///note.jpg' })] });
    server.fail({ kind, route: 'myabsences', method: 'POST', times: 1 });
    await expect(absences.submit(form)).rejects.toMatchObject({ connectionFailed: true });
    expect(server.company.absences).toHaveLength(3 - more);

    // Android ends the app behind the camera.
    const illness = service(Serializer).deserialize(serialisableCopy(form)) as Absence;
    // The lost request is recognised by what was sent, kept in `unanswered`, and not by the form,
    // whose end now differs.
    illness.end.date = '2027-03-29';
    // An absence that was found again needs an edit for its new end, and that fails once. The
    // second `submit` finds the id in place, skips the creation and edits again.
    server.fail({ kind: 'disconnect', method: 'PUT', times: 1 });
    await absences.submit(illness).catch(() => absences.submit(illness));
    expect(server.company.absences).toHaveLength(3);
    expect(server.company.absences.at(-1)).toMatchObject({ id: illness.id, end: '2027-03-29T00:00:00', notes: 'Flu' });
    expect(server.company.absences[0]).toMatchObject(sameDays);
    // One upload in spite of two tries: the first has put the photo into `queued`.
    expect(upload.mock.calls).toEqual([[`absence/${illness.id}`, 'file:///note.jpg', expect.anything()]]);
  });

  it('that the server has made before it failed are found again, and not taken for one that it had rejected', async () => {
    const broker = service(AbsenceBroker);
    // The real method, with which the mock lets the server make the absence before the error is
    // thrown.
    const submit = broker.submit.bind(broker);
    const form = request('26', '26');
    // Asked for at the office, and rejected after the phone had loaded its list.
    const rejected = { id: 99_001, typeId: 971, start: '2027-03-26T00:00:00', end: '2027-03-26T00:00:00' };
    server.company.absences.push({ ...server.company.absences[0], ...rejected, whole_day: true, status: 'REJECTED' });
    vi.spyOn(broker, 'submit').mockImplementationOnce(async (...call) => {
      await submit(...call);
      throw new HTTPReject({ status: 500 });
    });
    await expect(absences.submit(form)).rejects.toMatchObject({ status: 500 });
    await absences.submit(form);
    // Two from the start, the rejected one and the one made by the first try. The mock works only
    // once, so a second request would really arrive and make a fifth.
    expect(server.company.absences).toHaveLength(4);
    expect(form.id).toBe(server.company.absences.at(-1)!.id);
  });

  it('that were withdrawn do not come back with a list that was on its way', async () => {
    server.fail({ kind: 'delay', ms: 300, route: 'myabsences', times: 1 });
    const early = absences.fetch();
    // The list must be on its way before the deletion starts, else there is nothing to overtake.
    await vi.waitFor(() => expect(server.requests.map(({ route }) => route)).toContain('myabsences'), PATIENCE);
    // `delete` waits for the running list before it loads another, so the one without 982 is
    // stored last.
    await absences.delete(new Absence({ id: 982 }));
    await early;
    expect(ids()).toEqual([981]);
  });
});
