/*
 * Checks that TourPhotos.take() tells a guard about a failing camera but keeps quiet when he
 * cancelled it himself. The picture service is a mock that rejects once per call, first with the
 * cancel exception, then with another error, and the toast mock shows what was told.
 */
import { TestBed } from '@angular/core/testing';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { TourService } from 'core/module/task/tour/TourService';
import { TourPhotos } from 'core/module/task/tour/ui/view/TourPhotos';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { PictureService } from 'core/utils/camera/PictureService';
import { UserCanceledException } from 'core/utils/errors/$error';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

it('a guard whose camera fails in place of a scan is told so, but not when he has closed it himself', async () => {
  const take = vi.fn();
  const showLongToast = vi.fn();
  // The popup always confirms, so take() gets as far as the camera. The empty stubs only satisfy
  // the injections: without a path, nothing is called on them.
  TestBed.configureTestingModule({
    providers: [
      { provide: PictureService, useValue: { take } },
      { provide: PopupService, useValue: { confirm: () => Promise.resolve(true) } },
      { provide: TourPointDAO, useValue: {} },
      { provide: TourService, useValue: {} },
      { provide: ZoneDAO, useValue: {} },
      { provide: ToastService, useValue: { showLongToast } },
    ],
  });
  const point = new TourPointCase({ tourPoint: new TourPoint({ id: 1 }) });
  take.mockRejectedValueOnce(new UserCanceledException());
  await TestBed.inject(TourPhotos).take(point);
  // Has to stand before the second failure, as both share the same toast mock.
  expect(showLongToast).not.toHaveBeenCalled();
  take.mockRejectedValueOnce(20); // Android: no permission
  await TestBed.inject(TourPhotos).take(point);
  expect(showLongToast).toHaveBeenCalledWith('CAMERA_ERROR_OCCURRED');
});
