/*
 * Checks the demo data for links that lead nowhere and for ids used twice. Each test builds a
 * company of its own and only reads its lists, so a new record is covered as soon as it stands in
 * a list that is looked at here.
 */
import { Company } from 'server/company/Company';
import { sites } from 'server/company/zones';

/** Lists whose records name others by id; routes refuse a whole answer when one of these is missing. */
it('everything in the demo company refers to something that exists', () => {
  const company = new Company(Date.now());
  const ids = (records: { id: number }[]) => records.map(({ id }) => id);
  // Undefined for a checkpoint that doesn't exist, which then matches no site's id.
  const siteOf = (checkpointId: number) => company.checkpoints.find(({ id }) => id === checkpointId)?.zoneId;

  // Also demands the same order as in `sites`.
  expect(ids(company.zones)).toEqual(Object.values(sites));
  for (const zone of company.zones) expect(ids(company.customers)).toContain(zone.customerId);
  for (const job of company.jobs) {
    if (job.checkpointId) expect(siteOf(job.checkpointId)).toBe(job.zoneId);
  }
  for (const tour of company.tours) {
    for (const point of tour.points) expect(tour.zoneIds).toContain(siteOf(point.checkpointId));
  }
  for (const shift of company.shifts) {
    // The company may have more tours than the shift names, and a shift without any passes.
    expect(ids(company.tours)).toEqual(expect.arrayContaining(shift.tourIds));
    expect(ids(company.jobs)).toEqual(expect.arrayContaining(shift.jobIds));
  }
  for (const { shiftCaseId } of company.swapRequests) expect(ids(company.shiftCases)).toContain(shiftCaseId);
  for (const { typeId } of company.absences) expect(ids(company.absenceTypes)).toContain(typeId);
  // A swap request without `toUserId` names its `userId` twice, which keeps undefined out of the
  // list.
  const people = [
    ...company.shiftCases.flatMap(({ userIds }) => userIds),
    ...company.swapRequests.flatMap(({ userId, toUserId }) => [userId, toUserId ?? userId]),
    ...[company.workTimes, company.incidents, company.tourCases, company.keyCases, company.jobCases].flatMap((list) =>
      list.map(({ userId }) => userId),
    ),
    ...company.absences.map(({ userId }) => userId),
  ];
  expect(ids(company.users)).toEqual(expect.arrayContaining(people));
});

it('no two scannable things share an id, and no two records of a kind', () => {
  const company = new Company(Date.now());
  const cards = company.users.map(({ authCardTagId }) => authCardTagId).filter(Boolean);
  // A missing identifier becomes an empty list, which `flatMap` drops.
  const tags = [...company.checkpoints, ...company.keys].flatMap(({ identifier }) => identifier ?? []);
  const scannable = [...tags, ...cards];
  expect(new Set(scannable).size).toBe(scannable.length);

  for (const records of Object.values(company) as unknown[]) {
    // Passes over the name, the id counter and the tables by user id.
    if (!Array.isArray(records)) continue;
    const ids = records.flatMap((one: object) => ('id' in one ? [one.id] : []));
    expect(new Set(ids).size).toBe(ids.length);
  }
});
