import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { logQuery } from 'core/utils/storage/database/adapter/logQuery';
import { testStorage } from 'core/utils/storage/testing/storage';

it('shows a developer the statements he asked for, and never a secret', () => {
  const debug = vi.fn();
  TestBed.configureTestingModule({ providers: testStorage({ log: { debug } as never }) });
  TestBed.inject(Config).stage.dev.database.printRequestQueries = true;

  logQuery('SELECT * FROM session WHERE type = ?;', ['user']);
  logQuery('SELECT * FROM requests WHERE req_id = ? LIMIT ?;', ['r1', 1]);
  logQuery('UPDATE responses SET store = ?;', ['{"token":"secret"}']);
  logQuery('UPDATE responses SET store = ?;', ['x'.repeat(300)]);
  const lines = debug.mock.calls.map(([line]) => line as string);
  expect(lines.slice(0, 2)).toEqual([
    "SELECT * FROM requests WHERE req_id = 'r1' LIMIT '1';",
    'UPDATE responses SET store = ?;',
  ]);
  expect(lines[2]).toHaveLength(150);
});
