import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { mapScannable } from 'core/module/scannable/mapScannable';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

const user = { id: 7 };
const site = { id: 11, caseLocationTrack: { scan: true } };

afterEach(putPhoneAway);

it.each<{ what: string; record: ScannableRecord; model: string | undefined; fields?: object }>([
  { what: 'a card', record: { identifier: '04A2', authCard: { user } }, model: 'AccessCard', fields: { user } },
  { what: 'nothing', record: { identifier: '04A2', authCard: {} }, model: undefined },
  { what: 'a type to come', record: { type: 'tag.uwb' }, model: undefined },
  {
    what: 'a tag that is a card too',
    record: { type: 'object.tag.nfc', tagId: 'old', identifier: '04A2', authCard: { user } },
    model: 'Tag',
    fields: { classifier: '04A2', accessCard: { user }, functions: { logout: false }, hasTimeTracking: false },
  },
  {
    what: 'a tag with functions',
    record: { type: 'object.tag.nfc', actions: { ozEnd: true, logout: true } },
    model: 'Tag',
    fields: { hasTimeTracking: true, zoneTimeTrack: { start: false, stop: true }, functions: { logout: true } },
  },
  {
    what: 'a tag whose site wants the position',
    record: { type: 'object.tag.nfc', parent: site },
    model: 'Tag',
    fields: { trackLocation: true },
  },
  {
    what: 'a tag that does not want it all the same',
    record: { type: 'object.tag.nfc', parent: site, caseWithGPS: false },
    model: 'Tag',
    fields: { trackLocation: false },
  },
  {
    what: 'a geofence, which is a position itself',
    record: { type: 'tag.gps', radius: 30, caseWithGPS: true, customer: { id: 1, zone: { id: 2 } }, parent: site },
    model: 'CircularGeoFence',
    fields: { trackLocation: undefined, radius: 30, parent: { id: 2, parent: { id: 1 } } },
  },
  {
    what: 'a key',
    record: { type: 'key', identifier: '04E8', deliverable_to_everyone: true },
    model: 'Key',
    fields: { classifier: '04E8', transferable: true },
  },
])('The server’s record of $what is understood', ({ record, model, fields }) => {
  const scannable = mapScannable(record);
  expect(scannable?.constructor.name).toBe(model);
  if (fields) expect(scannable).toMatchObject(fields);
});

it.each([
  { kind: 'android', classifier: 'C4:7C' },
  { kind: 'ios', classifier: 'SN451' },
] as const)('A beacon is known on $kind by what its advertisement tells there', ({ kind, classifier }) => {
  pickUpPhone(kind);
  const record = { type: 'tag.blb', identifier: 'x', info: { mac: 'C4:7C', serial: 'SN451' }, signalThreshold: -70 };
  expect(mapScannable(record)).toMatchObject({ classifier, registered: true, rssiThreshold: -70 });
  expect(mapScannable({ ...record, macAddressKnown: false })).toMatchObject({ registered: false });
});

it('A signal is compared with the threshold in steps', () => {
  const strength = (missing: number) => {
    const beacon = new Beacon({ rssiThreshold: -70, rssiAvg: -70 - missing });
    beacon.updateRelativeStrength();
    return beacon.relativeStrength;
  };
  expect([-5.01, -5, -0.1, 0, 5, 10, 15, 40].map(strength)).toEqual([5, 4, 4, 3, 2, 1, 0, 0]);
});
