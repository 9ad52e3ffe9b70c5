import { TestBed } from '@angular/core/testing';
import { TaskBucket } from 'core/module/task/TaskBucket';
import type { Tour } from 'core/module/task/tour/Tour';
import { User } from 'core/module/user/User';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { registerDataClasses } from 'core/start/models';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { TokenSessionStorage } from 'core/utils/storage/session/TokenSessionStorage';
import { testStorage } from 'core/utils/storage/testing/storage';
import { registerSyncStores } from 'core/utils/sync/syncStores';
import { TimerService } from 'core/utils/timer/TimerService';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';

const [WAREHOUSE, HEAD_OFFICE] = [11, 21];
const never = new Promise<never>(() => undefined);

let server: DevServer;
let news: string[];

const open = (id: number) => service(ZoneDAO).get({ id }, never);
const jobIds = (bucket: TaskBucket | undefined) => bucket?.tasks.map(({ id }) => id);

beforeEach(async () => {
  localStorage.clear();
  registerDataClasses();
  registerSyncStores();
  TestBed.configureTestingModule({
    providers: [...testStorage({ user: () => new User({ id: 101 }) }), { provide: CURRENT_ZONE, useExisting: ZoneDAO }],
  });
  server = await createServer();
  Object.assign(service(Config).stage, { api: `${await server.listen()}/api/` });
  service(Config).stage.dev.enable.consoleLog = false;
  service(TokenSessionStorage).setToken(server.sessions.open(101));
  news = [];
  for (const hook of ['ZONE_ENTER', 'ZONE_EXIT']) {
    const current = () => service(ZoneDAO).getCurrent()?.name ?? 'nothing';
    service(HookService).register(hook, ({ name }: Zone) => news.push(`${hook} ${name}, in ${current()}`), {
      priority: 50,
    });
  }
});

afterEach(async () => {
  service(HookService).execute('RESET_APP');
  await server.close();
});

describe('A site', () => {
  it('is opened with everything in it; a job is one and the same wherever it is listed', async () => {
    const zone = await open(WAREHOUSE);
    const gate = zone.checkpoints.find(({ id }) => id === 1101)!;
    expect(jobIds(zone.jobs)).toEqual([405, 406]);
    expect(jobIds(gate.jobs as TaskBucket)).toEqual([402]);
    expect(gate.parent).toBe(zone);
    expect(zone.checkpoints.map((one) => one.constructor.name)).toContain('Beacon');

    const [tour] = zone.tours!.tasks as Tour[];
    const atGate = tour.tourpoints[0].checkpoint!;
    expect(atGate).not.toBe(gate);
    expect((atGate.jobs as TaskBucket).tasks[0]).toBe((gate.jobs as TaskBucket).tasks[0]);
    expect(zone.tours!.cases).toHaveLength(1);
    expect(zone.keys.map(({ children }) => children?.length)).toEqual([2, undefined]);
    expect(zone.files!.map(({ file_name, type }) => [file_name, type])).toEqual([
      ['Alarmplan_Zentrallager.txt', 'doc-text'],
      ['gefahrstoffe.csv', 'excel'],
    ]);
    expect(zone.incidentTypes.map(({ form }) => form?.fields?.length)).toEqual([undefined, undefined, undefined, 10]);
  });

  it('without contacts, keys and walks has empty lists of them', () => {
    const lists = { checkpoints: [], contacts: [], keys: [], tourcases: [] };
    expect(service(ZoneDAO).mapZone({ id: 9, tours: { jobs: [], entries: [] } })).toMatchObject(lists);
  });

  it('comes back as it was after the app was killed, with its windows still running', async () => {
    const before = await open(WAREHOUSE);
    await service(SessionSerializer).save('zone', before);
    const pool = await service(SessionSerializer).load();
    const zone = pool['zone'] as Zone;
    const names = (site: Zone) => [
      site.name,
      site.checkpoints.map(({ name, id }) => [name, id]),
      (site.tours!.tasks as Tour[]).map(({ tourpoints }) => tourpoints.map(({ checkpoint }) => checkpoint?.name)),
      site.incidentTypes.map(({ name, form }) => [name, form?.fields?.map((field) => field.constructor.name)]),
    ];
    expect(names(zone)).toEqual(names(before));
    const [tour] = zone.tours!.tasks as Tour[];
    const gate = zone.checkpoints.find(({ id }) => id === 1101)!;
    expect((tour.tourpoints[0].checkpoint!.jobs as TaskBucket).tasks[0]).toBe((gate.jobs as TaskBucket).tasks[0]);
    await vi.waitFor(() => expect(service(TimerService).getTimers().length).toBeGreaterThan(0));
  });

  it('takes the place of the one before in one order; what is mapped belongs to no site yet', async () => {
    await open(WAREHOUSE);
    await open(WAREHOUSE);
    await open(HEAD_OFFICE);
    await service(ZoneDAO).unsetCurrent();
    const [warehouse, office] = ['Zentrallager Bettenhausen', 'Verwaltung Friedrich-Ebert-Straße'];
    expect(news).toEqual([
      `ZONE_ENTER ${warehouse}, in ${warehouse}`,
      `ZONE_EXIT ${warehouse}, in ${warehouse}`,
      `ZONE_ENTER ${office}, in ${office}`,
      `ZONE_EXIT ${office}, in ${office}`,
    ]);
    expect(service(ZoneDAO).getCurrent()).toBeUndefined();
  });

  it('that was asked for last wins; the others change nothing', async () => {
    const outcomes = await Promise.allSettled([open(WAREHOUSE), open(HEAD_OFFICE)]);
    expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
    expect(news).toEqual([expect.stringContaining('ZONE_ENTER Verwaltung')]);
  });

  it('that comes when its user has left is not opened for the next one', async () => {
    server.fail({ kind: 'delay', ms: 1000, route: 'zone/*', times: 1 });
    const opening = open(WAREHOUSE);
    await vi.waitFor(() => expect(server.requests.some(({ route }) => route.includes('zone/'))).toBe(true));
    service(HookService).execute('RESET_APP');
    await expect(opening).rejects.toThrow('Nobody waits');
    expect(news).toEqual([]);
  });

  it('that cannot be opened leaves the current one in place', async () => {
    await open(WAREHOUSE);
    server.fail({ kind: 'status', status: 500, route: 'zone/*' });
    await expect(open(HEAD_OFFICE)).rejects.toBeDefined();
    expect(service(ZoneDAO).getCurrent()?.id).toBe(WAREHOUSE);
  });
});
