import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import type { Route } from 'server/http/Route';

export const deviceRoutes: Route[] = [
  { method: 'GET', path: 'device/settings', handle: ({ company, user }) => company.settingsOf(user.id) },
  { method: 'PUT', path: 'device/status', open: true, handle: reportStatus },
  { method: 'POST', path: 'positions', handle: reportPosition },
];

function reportStatus({ company, body, time }: Call): null {
  company.deviceStatuses.push({
    uuid: body.text('uuid') ?? '',
    time,
    battery: body.number('batterysoc'),
    gpsActive: body.flag('is_device_gps_active'),
    nfcActive: body.flag('is_device_nfc_active'),
  });
  return null;
}

/** The queue wraps the position in `location`; the phone's background service sends it bare, with its own time. */
function reportPosition({ company, user, body, time }: Call): null {
  const position = new Fields(body.record('location') ?? body.all);
  company.positions.push({
    userId: user.id,
    time: position.text('time') ?? time,
    latitude: Fields.needed('latitude', position.number('latitude')),
    longitude: Fields.needed('longitude', position.number('longitude')),
    accuracy: position.number('accuracy'),
    altitude: position.number('altitude'),
    heading: position.number('heading'),
    speed: position.number('speed'),
  });
  return null;
}
