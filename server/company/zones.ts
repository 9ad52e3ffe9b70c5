/**
 * Supplies the fixed customers and sites of the demo company, with address, position, GPS settings
 * and contacts. The ids in `sites` hold the data together: `zones` takes them for its records, and
 * the user list assigns people by the same ids. A zone names its customer by `customerId`, 10 or
 * 20, and nothing here checks that number against `customers`. Both functions build their arrays
 * anew on each call, so a caller may change its result without touching the next one.
 */
interface Customer {
  id: number;
  name: string;
}

interface Contact {
  firstName: string;
  lastName: string;
  positionTitle: string;
  phone1?: string;
  mobile?: string;
  email?: string;
  assignment_note?: string;
}

interface Zone {
  id: number;
  customerId: number;
  name: string;
  description: string;
  street: string;
  zip: string;
  city: string;
  latitude: number;
  longitude: number;
  gpsSettings: { incident: boolean; job: boolean; key: boolean; scan: boolean };
  contacts: Contact[];
}

/**
 * Sites 11 and 12 belong to customer 10, 21 and 22 to customer 20. Tests write these numbers out,
 * so a changed id breaks them. The supervisor gets `Object.values(sites)`, so a new entry reaches
 * her at once and needs a record in `zones`.
 */
export const sites = { warehouse: 11, transshipment: 12, headOffice: 21, residentialPark: 22 };

export function customers(): Customer[] {
  return [
    { id: 10, name: 'Hasselbach Logistik GmbH' },
    { id: 20, name: 'Wohnbau Habichtstein eG' },
  ];
}

export function zones(): Zone[] {
  // Zones 12 and 21 hold this very object, while 11 and 22 spread it into their own. The spread
  // has to come first: zone 11 thus ends with `incident` and `scan` true, `job` and `key` false.
  const noGps = { incident: false, job: false, key: false, scan: false };
  return [
    {
      id: sites.warehouse,
      customerId: 10,
      name: 'Zentrallager Bettenhausen',
      description: 'Einfahrt über Tor 2. Nach 22 Uhr ist nur die Pforte besetzt.',
      street: 'Leipziger Straße 214',
      zip: '34123',
      city: 'Kassel',
      latitude: 51.3062,
      longitude: 9.5355,
      gpsSettings: { ...noGps, incident: true, scan: true },
      contacts: [
        {
          firstName: 'Uwe',
          lastName: 'Hasselbach',
          positionTitle: 'Lagerleiter',
          phone1: '+49 69 90009110',
          mobile: '+49 171 3920010',
          assignment_note: 'Bei Feuer und Einbruch sofort anrufen, auch nachts.',
        },
      ],
    },
    {
      id: sites.transshipment,
      customerId: 10,
      name: 'Umschlaghalle Nord',
      description: 'Kühlware: Türen nie länger als zwei Minuten offen lassen.',
      street: 'Holländische Straße 186',
      zip: '34127',
      city: 'Kassel',
      latitude: 51.3355,
      longitude: 9.4893,
      gpsSettings: noGps,
      contacts: [
        { firstName: 'Petra', lastName: 'Lindner', positionTitle: 'Schichtleiterin', phone1: '+49 69 90009120' },
      ],
    },
    {
      id: sites.headOffice,
      customerId: 20,
      name: 'Verwaltung Friedrich-Ebert-Straße',
      description: 'Alarmanlage im Erdgeschoss links. Bürozeiten 7 bis 18 Uhr.',
      street: 'Friedrich-Ebert-Straße 74',
      zip: '34119',
      city: 'Kassel',
      latitude: 51.3163,
      longitude: 9.479,
      gpsSettings: noGps,
      contacts: [
        {
          firstName: 'Anja',
          lastName: 'Reuter',
          positionTitle: 'Hausverwaltung',
          email: 'reuter@habichtstein.example',
        },
      ],
    },
    {
      id: sites.residentialPark,
      customerId: 20,
      name: 'Wohnpark Wilhelmshöhe',
      description: 'Drei Häuser mit gemeinsamer Tiefgarage. Nachtruhe ab 22 Uhr.',
      street: 'Wilhelmshöher Allee 262',
      zip: '34131',
      city: 'Kassel',
      latitude: 51.312,
      longitude: 9.429,
      gpsSettings: { ...noGps, incident: true },
      contacts: [{ firstName: 'Rolf', lastName: 'Damm', positionTitle: 'Hausmeister', mobile: '+49 171 3920040' }],
    },
  ];
}
