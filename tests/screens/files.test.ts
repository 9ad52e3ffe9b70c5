/*
 * Looks at the files of the guard and at those of one site.
 */
import { lookAtEveryScreen } from 'tests/app/everyScreen';

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'FilesView', way: ['Dateien', 'Dienstanweisung'] },
    { name: 'ZoneFilesView', way: ['Objekte', 'Zentrallager', 'Dateien'] },
  ],
});
