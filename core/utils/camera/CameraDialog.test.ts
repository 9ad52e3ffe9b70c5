/*
 * Taps through the dialog as a user would: the button opens a popup, a choice in it calls the fake
 * `PictureService`, and the resulting image lands in the list of `Screen`. Failures are looked for
 * in the fake toasts.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CameraDialog } from 'core/utils/camera/CameraDialog';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { UserCanceledException } from 'core/utils/errors/$error';
import { PopupHost } from 'core/utils/popup/PopupHost';
import { ToastService } from 'core/utils/toast/ToastService';

/**
 * The popup is drawn inside `popup-host`, so the screen needs one for the choices to be found.
 */
@Component({
  imports: [CameraDialog, PopupHost],
  template: `<button type="button" camera-dialog (selected)="images.push($event)">Photo</button><popup-host />`,
})
class Screen {
  readonly images: Image[] = [];
}

describe('The camera dialog', () => {
  const pictures = { take: vi.fn<() => Promise<string>>(), select: vi.fn<() => Promise<string>>() };
  const toasts = { showLongToast: vi.fn() };

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        { provide: PictureService, useValue: pictures },
        { provide: ToastService, useValue: toasts },
      ],
    });
    // Set anew for each test, because `clearAllMocks` forgets the calls but keeps a rejection that
    // an earlier test has set.
    pictures.take.mockResolvedValue('file:///taken.jpg');
    pictures.select.mockResolvedValue('file:///chosen.jpg');
  });

  afterEach(() => {
    vi.clearAllMocks();
    vi.useRealTimers();
  });

  function show() {
    const page = TestBed.createComponent(Screen);
    page.detectChanges();
    // Fails by itself when the element is missing. The zero advance lets promises settle before
    // the page is drawn again for the next tap.
    const tap = async (selector: string, position = 0) => {
      (page.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(selector)[position].click();
      await vi.advanceTimersByTimeAsync(0);
      page.detectChanges();
    };
    return {
      paths: () => page.componentInstance.images.map(({ path }) => path),
      choose: async (choice: 'take' | 'select' | 'abort') => {
        await tap('[camera-dialog]');
        if (choice === 'abort') await tap('.popup ion-button');
        else await tap('camera-choice button', choice === 'take' ? 0 : 1);
      },
    };
  }

  it('hands over what was taken or chosen, and nothing when the user thinks better of it', async () => {
    const { choose, paths } = show();
    await choose('take');
    await choose('select');
    await choose('abort');
    // Closing the library without a choice is a rejection too, but it must bring neither a picture
    // nor a toast.
    pictures.select.mockRejectedValue(new UserCanceledException());
    await choose('select');
    expect(paths()).toEqual(['file:///taken.jpg', 'file:///chosen.jpg']);
    expect(toasts.showLongToast).not.toHaveBeenCalled();
  });

  it('opens the camera once when it is asked for twice in a moment', async () => {
    const { choose } = show();
    await choose('take');
    // 1500 ms is within the pause of 2000 ms, so the second choice does not reach `take`. With 600
    // ms more the pause is over and the third one does.
    await vi.advanceTimersByTimeAsync(1500);
    await choose('take');
    expect(pictures.take).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(600);
    await choose('take');
    expect(pictures.take).toHaveBeenCalledTimes(2);
  });

  it('says so when the camera fails', async () => {
    // A plain text, unlike `UserCanceledException`, counts as a real failure and is told to the
    // user.
    pictures.take.mockRejectedValue('broken');
    const { choose, paths } = show();
    await choose('take');
    expect(toasts.showLongToast).toHaveBeenCalledWith('CAMERA_ERROR_OCCURRED');
    expect(paths()).toEqual([]);
  });
});
