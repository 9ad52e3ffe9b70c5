import { trimString } from 'core/utils/helpers/texts';
import { optionalService } from 'core/utils/service';
import type { Value } from 'core/utils/storage/database/adapter/DatabaseEngine';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { LOG } from 'core/utils/tokens/LOG';

const LOGGED_CHARACTERS = 150;

/** Writes a statement to the console when a developer has asked for those of its store. */
export function logQuery(statement: string, values: readonly Value[]): void {
  const database = optionalService(CONFIG)?.stage.dev.database;
  if (!database) return;
  const isWanted =
    (database.printLogQueries && statement.includes(' log')) ||
    (database.printSessionQueries && statement.includes(' session')) ||
    (database.printRequestQueries && / (requests|responses)/.test(statement));
  if (!isWanted) return;

  const line = fillIn(statement, values);
  optionalService(LOG)?.debug(database.trimLog ? trimString(line, LOGGED_CHARACTERS) : line);
}

/** Secrets never get into a log line. */
function fillIn(statement: string, values: readonly Value[]): string {
  if (values.some((value) => String(value).includes('token'))) return statement;
  let next = 0;
  return statement.replace(/\?/g, () => `'${values[next++]}'`);
}
