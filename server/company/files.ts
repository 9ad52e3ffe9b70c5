import { sites } from 'server/company/zones';

interface SiteFile {
  id: number;
  zoneId: number;
  name: string;
  file_name: string;
  description: string;
  content: Buffer;
}

const text = (content: string): Buffer => Buffer.from(content, 'utf8');

export function files(): SiteFile[] {
  return [
    {
      id: 901,
      zoneId: sites.warehouse,
      name: 'Alarmplan',
      file_name: 'Alarmplan Zentrallager.txt',
      description: 'Wer wann angerufen wird',
      content: text('Feuer: 112, dann Uwe Hasselbach.\nEinbruch: 110, dann die Leitstelle.\n'),
    },
    {
      id: 902,
      zoneId: sites.warehouse,
      name: 'Gefahrstoffe in Gang 7',
      file_name: 'gefahrstoffe.csv',
      description: '',
      content: text('Stoff;Menge\nAceton;200 l\nPhosphorsäure;80 l\n'),
    },
    {
      id: 911,
      zoneId: sites.headOffice,
      name: 'Bedienung der Alarmanlage',
      file_name: 'alarmanlage.txt',
      description: 'Kurzfassung',
      content: text('Scharf schalten: Code, dann Raute. 30 Sekunden bis zum Ausgang.\n'),
    },
  ];
}
