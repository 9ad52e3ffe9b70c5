/*
 * Checks which addresses count as files of the app's own package and which need a network.
 */
import { isOwnFile } from 'phone/network/NetworkCut';

describe('without a network', () => {
  const page = 'http://localhost:8100/?phone=android';

  it.each(['', 'manifest.json', 'assets/js/app.js?17', '/_app_file_/data/user/0/x.jpg', 'blob:http://localhost/1'])(
    'the page still has its file "%s"',
    (address) => expect(isOwnFile(address, page)).toBe(true),
  );

  // A bare name like "manifest.json" passes, but the same name below "update/" does not, nor does
  // another port.
  it.each(['/api/login', 'api/positions', '/update/manifest.json', 'http://localhost:8200/assets/a.js'])(
    'the page does not reach %s',
    (address) => expect(isOwnFile(address, page)).toBe(false),
  );
});
