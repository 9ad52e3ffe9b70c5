import { TestBed } from '@angular/core/testing';
import { AdminKeysController } from 'core/module/admin/keys/AdminKeysController';
import { AdminKeysPreloader } from 'core/module/admin/keys/AdminKeysPreloader';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { StateService } from 'core/utils/navigation/StateService';

registerIcons();

it('Keys without a tag come first; those with one are unfolded for a search, and then as the user left them', async () => {
  const key = (id: number, name: string, identifier?: string) => ({ id, type: 'key' as const, name, identifier });
  const ring = { ...key(1, 'Ring', '04A1'), children: [key(2, 'Übergang', '  '), key(3, 'Attic')] };
  const params = { keys: { keys: [ring, key(4, 'Zoo', '04A4'), key(5, 'Vault')] } };
  TestBed.configureTestingModule({
    providers: [
      { provide: StateService, useValue: { getParams: () => params } },
      { provide: AdminKeysPreloader, useValue: {} },
    ],
  });
  const screen = TestBed.createComponent(AdminKeysController).componentInstance;
  await screen.init();
  expect(screen.aKeysUnregistered.map(({ name }) => name)).toEqual(['Attic', 'Übergang', 'Vault']);
  expect(screen.aKeysRegistered.map(({ name }) => name)).toEqual(['Ring', 'Zoo']);

  const isFolded = () => screen.bAddedKeyListCollapsed;
  const folded = [isFolded()];
  for (const search of ['04a4', ' ']) {
    screen.searchChanged(search);
    folded.push(isFolded());
  }
  screen.toggleAddedKeyList();
  screen.searchChanged('');
  expect([...folded, isFolded()]).toEqual([true, false, true, false]);
});
