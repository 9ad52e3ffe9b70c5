/*
 * Makes numbered sample jobs by going round and round through fixed tasks and places, with equal
 * content at every call.
 */
import * as _ from 'core/utils/_';

const WORK = [
  'Tor prüfen',
  'Feuerlöscher zählen',
  'Lüftung ablesen',
  'Kellerfenster schließen',
  'Schlüsselkasten leeren',
];
const PLACES = ['Haupteingang', 'Tiefgarage, Ebene 2, hinter den Fahrrädern der Nachtschicht', 'Dach', 'Lager Nord'];

export interface SampleJob {
  id: number;
  name: string;
  place: string;
  isDone: boolean;
}

/** As many as a large site has, each of another height. */
export function sampleJobs(count = 1000): SampleJob[] {
  // For i = 7 the id is 8, the name '8. Lüftung ablesen' (7 % 5 = 2), the place 'Lager Nord' (7 %
  // 4 = 3), and it is not done (7 % 3 = 1).
  return _.range(count).map((i) => ({
    id: i + 1,
    name: `${i + 1}. ${WORK[i % WORK.length]}`,
    place: PLACES[i % PLACES.length],
    isDone: i % 3 === 0,
  }));
}
