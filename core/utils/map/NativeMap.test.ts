/*
 * Runs the map component against a fake phone map and looks at the circles, markers and camera
 * that result. The plugin, icons and stored settings are replaced, while `HookService` and
 * `POIManager` are real, so positions arrive by the same hook as in the app. `show` creates the
 * component in a given mode; afterwards the tests report positions or fire events on `phoneMap`.
 */
import { TestBed } from '@angular/core/testing';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { MapIcons } from 'core/utils/map/MapIcons';
import { NativeMap, type MapMode } from 'core/utils/map/NativeMap';
import { NativeMapPlugin } from 'core/utils/map/NativeMapPlugin';
import { NativeMapUserStorage } from 'core/utils/map/NativeMapUserStorage';
import { POIManager } from 'core/utils/map/POIManager';
import { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { NativeMap as PhoneMap } from 'phone/map/NativeMap';

const YARD = { latitude: 51.3, longitude: 9.5 };
/**
 * The accuracy matters because it becomes the radius of the circle.
 */
const at = (latitude: number, accuracy = 10) => new Position({ latitude, longitude: 9.5, accuracy });

describe('a map', () => {
  let phoneMap: PhoneMap;
  // Read by the `LocationService` factory when the service is first injected, so a test has to set
  // it before `show`.
  let lastPosition: Position | undefined;

  beforeEach(() => {
    lastPosition = undefined;
    // Keeps the map that the component asked for, which gives the tests access to what was drawn
    // on it.
    const getMap = (element: HTMLElement, options: { styles: [] }) =>
      (phoneMap = new PhoneMap(
        element,
        options,
        'white',
        () => undefined,
        () => undefined,
      ));
    const plugin = {
      getMap,
      // The names that the tests pass to `fire`.
      getEvents: () => ({ MAP_DRAG_START: 'drag', MARKER_DRAG_END: 'drop' }),
      getTypes: () => ({ HYBRID: 'hybrid', NORMAL: 'normal' }),
      setBackground: () => undefined,
    };
    const ICON = { PIN: 'pin.png', PIN_POI: 'poi.png', CHECKMARK: 'check.png' };
    TestBed.configureTestingModule({
      providers: [
        { provide: NativeMapPlugin, useValue: plugin },
        { provide: MapIcons, useValue: { ICON } },
        { provide: NativeMapUserStorage, useValue: { get: () => undefined } },
        { provide: LocationService, useFactory: () => ({ currentPosition: lastPosition }) },
      ],
    });
  });

  async function show(mode: MapMode, inputs: Partial<NativeMap> = {}) {
    const map = TestBed.createComponent(NativeMap);
    // Inputs are set before the first change detection, so the component finds them when it
    // initialises.
    for (const [name, value] of Object.entries({ mode, ...inputs })) map.componentRef.setInput(name, value);
    map.detectChanges();
    // Lets promises that are already resolved run their callbacks before a test looks at the map.
    await new Promise((resolve) => setTimeout(resolve));
    return map;
  }
  const circles = () => phoneMap.circles.map(({ fields }) => fields);
  const report = (position: Position) => TestBed.inject(HookService).execute('NEW_POSITION', position);

  it('shows places, ticks off the visited ones, and follows the user until he drags it', async () => {
    // Both points lie on the same spot and differ only in `checked`; their icon is the fake
    // `PIN_POI`, which has a fill other than green.
    const [done, open] = [true, false].map((checked) => new PointOfInterest({ ...YARD, icon: 'poi.png', checked }));
    const poiManager = new POIManager({ POIs: [done, open] });
    const map = await show('navigation', { poiManager });
    // Has to equal the fill that `MapDrawing` uses for the check mark.
    const green = 'rgba(61,203,107,0.5)';
    expect(circles().map(({ fillColor }) => fillColor === green)).toEqual([true, false]);
    poiManager.controls.markAsVisited!(open);
    expect(circles().map(({ fillColor }) => fillColor === green)).toEqual([true, true]);

    report(at(51.4));
    expect(phoneMap.fields.camera?.target).toEqual({ lat: 51.4, lng: 9.5 });
    phoneMap.fire('drag');
    // The drag is handled asynchronously, and the next position must not be reported before the
    // map has let go of the user.
    await vi.waitFor(() => expect(map.componentInstance.focused).toBe(false));
    report(at(51.5));
    // The camera stays at 51.4 while the user's circle, the last one drawn, moves on to 51.5.
    expect(phoneMap.fields.camera?.target).toEqual({ lat: 51.4, lng: 9.5 });
    expect(circles().at(-1)?.center).toEqual({ lat: 51.5, lng: 9.5 });
  });

  it('does not tell an old position as that of the user', async () => {
    // At 61 seconds the position is too old to be shown as the user's, so there is no circle, yet
    // the map still opens at that spot.
    lastPosition = new Position({ ...YARD, timestamp: new Date(Date.now() - 61_000).toISOString() });
    await show('navigation');
    expect(phoneMap.fields.camera?.target).toEqual({ lat: 51.3, lng: 9.5 });
    expect(circles()).toEqual([]);
  });

  it('on which a place is edited ignores where the user walks, writes what he drags, and follows the radius', async () => {
    const position = at(51.3, 40);
    const map = await show('edit', { position });
    // Far from the edited place, so following the user by mistake would show in the centre of the
    // circle.
    report(at(51.9));
    expect(circles()).toMatchObject([{ center: { lat: 51.3 }, radius: 40 }]);
    // Changes the same object instead of setting a new input, so the map has to notice the new
    // accuracy inside it during change detection.
    position.accuracy = 90;
    map.detectChanges();
    expect(circles()).toMatchObject([{ radius: 90 }]);
    phoneMap.markers[0].setPosition({ lat: 51.35, lng: 9.6 });
    phoneMap.markers[0].fire('drop');
    // The drop is written into the `Position` that was passed in; only the coordinates change, and
    // the accuracy of 90 remains.
    await vi.waitFor(() => expect(position).toMatchObject({ latitude: 51.35, longitude: 9.6, accuracy: 90 }));
  });
});
