import { lookAtEveryScreen } from 'tests/app/everyScreen';

lookAtEveryScreen({
  user: 'supervisor',
  places: [
    { name: 'AdminView', way: ['Verwaltung'] },
    { name: 'AdminZones', way: ['Verwaltung', 'Kontrollpunkt registrieren'] },
  ],
});
