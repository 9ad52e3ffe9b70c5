/*
 * Checks for both kinds of list that a file which arrives after its screen or dialog was left is
 * not opened, and that a missing list is told in words. The DAO is replaced by one whose path
 * comes when the test calls arrive, so the leaving can be put between the tap and the arrival.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { FilesController } from 'core/module/file/ui/FilesController';
import { FilesDirective } from 'core/module/file/ui/FilesDirective';
import { FilesDirective2 } from 'core/module/file/ui/FilesDirective2';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { FileOpenerPlugin } from 'core/utils/files/FileOpenerPlugin';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { Screens } from 'core/utils/navigation/Screens';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { service } from 'core/utils/service';

registerIcons();

@Component({ template: '' })
class AnyScreen {}

describe('A document', () => {
  const open = vi.fn(() => Promise.resolve());
  const dialog = { isClosing: false };
  // It has no size, which counts as 0, so the files list loads it without asking about Wi-Fi.
  const file = new File({ id: 1, name: 'Alarm plan.pdf' });
  // Read by the factory of ModalHandle when a list is created, so a test has to set it before
  // that.
  let isInDialog = false;
  let arrive: (path: string) => void;

  beforeEach(() => {
    vi.clearAllMocks();
    dialog.isClosing = false;
    const loaded = new Promise<string>((resolve) => (arrive = resolve));
    TestBed.configureTestingModule({
      providers: [
        { provide: FileDAO, useValue: { getPath: () => loaded, checkFilesCacheStatus: () => Promise.resolve() } },
        { provide: FileOpenerPlugin, useValue: { open } },
        { provide: ModalHandle, useFactory: () => (isInDialog ? dialog : null) },
        { provide: PopoverService, useValue: {} },
      ],
    });
    const component = AnyScreen;
    service(Screens).register({ FILES: { component }, LOGIN: { component } });
  });

  const lists = {
    files: () => TestBed.createComponent(FilesDirective).componentInstance.showFile(file),
    files2: () => TestBed.createComponent(FilesDirective2).componentInstance.openFile(file),
  };
  const leave = {
    'a screen': () => service(Screens).go('LOGIN'),
    'a dialog': () => Promise.resolve((dialog.isClosing = true)),
  };

  it.each([
    ['files', 'a screen'],
    ['files', 'a dialog'],
    ['files2', 'a screen'],
    ['files2', 'a dialog'],
  ] as const)(
    'that is opened from the list %s in %s stays closed when it arrives after that was left',
    async (list, place) => {
      isInDialog = place === 'a dialog';
      await service(Screens).go('FILES');
      // Not awaited yet: the tap waits for the path, and the leaving has to come in between.
      const opened = lists[list]();
      await leave[place]();
      arrive('file:///plan.pdf');
      await opened;
      expect(open).not.toHaveBeenCalled();
      // The path has arrived already, so a second tap goes through while nothing is left. One call
      // in total shows that the late arrival opened nothing and that the list can still open
      // files.
      dialog.isClosing = false;
      await lists[list]();
      expect(open).toHaveBeenCalledOnce();
    },
  );

  it('is missing in plain words at a site without a list of files', () => {
    const screen = TestBed.createComponent(FilesController);
    screen.detectChanges();
    const text = (screen.nativeElement as HTMLElement).querySelector('empty-list')?.textContent.trim();
    expect(text).toBe('No files available');
  });
});
