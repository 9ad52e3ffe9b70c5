/*
 * Checks which radius the editor makes of a position's accuracy, untouched or after one tap on a
 * stepper button.
 */
import { TestBed } from '@angular/core/testing';
import { AdminEditGeoFence } from 'core/module/admin/tours/geofence/AdminEditGeoFence';
import { Position } from 'core/utils/geolocation/Position';

// A step is 10 m, held between 25 and 500: 30 less a step stops at 25, 495 plus one at 500. A
// reported 1200 stays until it is tapped; minus gives 1190, but plus falls back to 500.
it.each([
  [8, undefined, 25],
  [37.5, '+', 47.5],
  [30, '−', 25],
  [495, '+', 500],
  [1200, undefined, 1200],
  [1200, '+', 500],
  [1200, '−', 1190],
])('a circle of %d m, tapped on %s, gets %d m', (accuracy, button, radius) => {
  const editor = TestBed.createComponent(AdminEditGeoFence);
  const position = new Position({ latitude: 51, longitude: 9, accuracy });
  editor.componentRef.setInput('position', position);
  editor.componentInstance.isAuthorized = true;
  editor.detectChanges();
  const buttons = [...(editor.nativeElement as HTMLElement).querySelectorAll('button')];
  if (button) buttons.find((one) => one.ariaLabel?.includes(button))!.click();
  editor.detectChanges();
  expect(position.accuracy).toBe(radius);
  expect((editor.nativeElement as HTMLElement).querySelector('output')!.textContent).toBe(`${radius} m`);
});
