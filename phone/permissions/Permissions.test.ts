/*
 * Takes one permission through two refusals, with automaticAnswer in place of a dialog that
 * somebody would have to tap.
 */
import { Permissions } from 'phone/permissions/Permissions';

describe('a permission on Android', () => {
  it('is refused for good at the second refusal, and then no longer asked for', async () => {
    const permissions = new Permissions();
    permissions.automaticAnswer = 'deniedOnce';
    expect(await permissions.request('location')).toBe('deniedOnce');
    expect(await permissions.request('location')).toBe('deniedAlways');
    // A willing user no longer helps: request returns the stored refusal before it looks at
    // automaticAnswer, while set below writes past that check.
    permissions.automaticAnswer = 'granted';
    expect(await permissions.request('location')).toBe('deniedAlways');
    permissions.set({ location: 'granted' });
    expect(permissions.isGranted('location')).toBe(true);
  });
});
