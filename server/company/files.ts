/*
 * Supplies the company's documents with their content held in memory, so nothing is read from
 * disk. What a file hangs on is told by which owner id it carries: 931 belongs to memo 702, 901 to
 * the warehouse. Ids count within their own kind only, so a memo and a form may both be 702.
 */
import { sites } from 'server/company/zones';

/** It belongs to one of these, or to everybody. */
interface Owner {
  /**
   * The type would accept several owners at once. The entries below set one at most, and 921 and
   * 922 set none, which makes them everybody's.
   */
  zoneId?: number;
  memoId?: number;
  caseId?: number;
  caseJobId?: number;
  absenceId?: number;
}

export interface CompanyFile extends Owner {
  id: number;
  name: string;
  /**
   * Carries the extension, which name lacks; the two may differ in wording as well.
   */
  file_name: string;
  description: string;
  content: Buffer;
}

/**
 * Sizes have to come from the buffer and not from the string: Phosphorsäure has 13 letters but
 * takes 14 bytes, since ä needs two in UTF-8.
 */
const text = (content: string): Buffer => Buffer.from(content, 'utf8');

export function files(): CompanyFile[] {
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
    {
      id: 921,
      name: 'Dienstanweisung',
      file_name: 'Dienstanweisung 2026.txt',
      description: 'Gilt an allen Objekten',
      content: text('Jeder Rundgang beginnt an der Pforte. Wer allein geht, hat das Telefon am Körper.\n'),
    },
    {
      id: 922,
      name: 'Telefonliste',
      file_name: 'telefonliste.csv',
      description: '',
      content: text('Name;Nummer\nLeitstelle;069 90009100\nKatrin Vogel;069 90009114\n'),
    },
    {
      id: 931,
      memoId: 702,
      name: 'Streuplan',
      file_name: 'streuplan.txt',
      description: '',
      content: text('Bei unter 0 Grad: Pforte, Rampen 1 bis 6, Fußweg.\n'),
    },
    {
      id: 941,
      caseId: 801,
      name: 'Lageplan Zaun',
      file_name: 'lageplan-zaun.txt',
      description: '',
      content: text('Das Loch liegt zwischen Pfosten 14 und 15, hinter Rampe 3.\n'),
    },
    {
      id: 951,
      absenceId: 981,
      name: 'Übergabe der Nächte',
      file_name: 'uebergabe.txt',
      description: '',
      content: text('Funkgerät 4 liegt an der Pforte, der Schlüssel zum Nordtor im Tresor.\n'),
    },
  ];
}
