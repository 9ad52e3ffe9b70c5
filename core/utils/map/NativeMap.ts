/*
 * Shows a native map with the places of a `POIManager` and one more marker with a circle: the user
 * or, in the mode `edit`, the place being edited. `render` builds the map after the view exists.
 * From then on positions from the hooks go through `movePosition`, which moves the marker, lets
 * `updateModel` read marker and circle back into `position`, and lets `moveCenter` take the camera
 * along. `map`, `mode` and `focused` are shared state that decides whether these steps do
 * something.
 */
import {
  Component,
  DoCheck,
  ElementRef,
  EventEmitter,
  Input,
  OnDestroy,
  Output,
  ViewChild,
  inject,
} from '@angular/core';
import type { AfterViewInit } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  cafeOutline,
  chevronDownOutline,
  globeOutline,
  locateOutline,
  mapOutline,
  moveOutline,
  paperPlaneOutline,
  settingsOutline,
} from 'ionicons/icons';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { draw, drawAsVisited } from 'core/utils/map/MapDrawing';
import { MapIcons } from 'core/utils/map/MapIcons';
import { DARK_LAND, DARK_STYLE, LITE_STYLE } from 'core/utils/map/mapStyles';
import type { NativeMapPOI } from 'core/utils/map/NativeMapPOI';
import { NativeMapPlugin, type LatLng, type MapView } from 'core/utils/map/NativeMapPlugin';
import { NativeMapUserStorage } from 'core/utils/map/NativeMapUserStorage';
import type { POIManager } from 'core/utils/map/POIManager';
import { InsomniaService } from 'core/utils/phone/InsomniaService';
import { ThemeDAO } from 'core/utils/theme/ThemeDAO';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({
  cafeOutline,
  chevronDownOutline,
  globeOutline,
  locateOutline,
  mapOutline,
  moveOutline,
  paperPlaneOutline,
  settingsOutline,
});

/** Follow the user, show all places at once, or let him place one marker. */
export type MapMode = 'navigation' | 'overview' | 'edit';
type Place = LatLng | Pick<Position, 'latitude' | 'longitude'>;

const NEAR_ZOOM = 18;
const RECENT_MS = 60_000;
const HINT_MS = 2500;
const HINT_EVERY_MS = 2000;

/** The map itself; screens take `<google-map>`. */
@Component({
  selector: 'native-map',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './NativeMap.html',
  styleUrl: './NativeMap.scss',
})
export class NativeMap implements AfterViewInit, DoCheck, OnDestroy {
  /**
   * More than an input: `moveCenter` overwrites it with the place it last went to, and
   * `resetFocus` returns there while no marker is drawn.
   */
  @Input() mapCenter?: Place;
  @Input() poiManager?: POIManager;
  @Input() mode: MapMode = 'navigation';
  @Input() animate?: boolean;
  /** In the mode "edit" the one that is edited, otherwise where the user is. */
  @Input() position?: Position;
  @Output() readonly positionChange = new EventEmitter<Position>();
  @ViewChild('map') private readonly element!: ElementRef<HTMLElement>;
  /** The camera goes with the user. */
  focused = true;
  settingsOpen = false;
  showSatellite = false;
  /** A thumb that scrolls the screen must not drag the map. */
  controlsLocked = true;
  showLockScreenInfo = false;
  searchingForPosition = false;
  readonly insomnia = inject(InsomniaService);
  private readonly hooks = inject(HookService);
  private readonly icons = inject(MapIcons);
  private readonly locations = inject(LocationService);
  private readonly log = inject(Log);
  private readonly plugin = inject(NativeMapPlugin);
  private readonly storage = inject(NativeMapUserStorage);
  private readonly themes = inject(ThemeDAO);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private map?: MapView;
  private user?: NativeMapPOI;
  /** The next fix moves the marker that is being edited, too. */
  private isArmed = false;
  private hintTimer?: ReturnType<typeof setTimeout>;
  /**
   * `hooks` has to be injected above, since field initialisers run in order. A hook may fire
   * before `render` has set `map`; `movePosition` ignores it then. What `register` returns is
   * called in `ngOnDestroy`.
   */
  private readonly clean = [
    this.hooks.register(this.hooks.HOOK.NEW_POSITION, (position?: Position) => this.movePosition(position), {
      foregroundOnly: true,
    }),
    this.hooks.register(this.hooks.HOOK.APP_RESUMED, () => this.movePosition(this.locations.currentPosition)),
  ];

  ngAfterViewInit(): void {
    // Not within the refresh that has just drawn the controls.
    setTimeout(() => this.render());
  }

  /** A screen changes the radius in place. */
  ngDoCheck(): void {
    // Runs with each change detection, so the circle is touched just when the number differs.
    const [radius, circle] = [this.position?.accuracy, this.user?.circle];
    if (radius !== undefined && circle && circle.getRadius() !== radius) circle.setRadius(radius);
  }

  ngOnDestroy(): void {
    for (const step of this.clean) step();
    clearTimeout(this.hintTimer);
    if (this.insomnia.active) this.insomnia.allowSleepAgain().catch(() => undefined); // `active` still says so
    this.map?.remove();
    // A search for the position may end after this; without a `map`, `movePosition` and
    // `moveCenter` return early.
    this.map = undefined;
  }

  toggleControls(): void {
    this.controlsLocked = !this.controlsLocked;
  }

  toggleSatelliteView(): void {
    this.showSatellite = !this.showSatellite;
    void this.storage.set(this.showSatellite);
    const { HYBRID, NORMAL } = this.plugin.getTypes();
    this.map?.setMapTypeId(this.showSatellite ? HYBRID : NORMAL);
    if (!this.showSatellite) this.map?.setOptions({ styles: this.styles });
  }

  toggleInsomnia(): void {
    const { active } = this.insomnia;
    this.toasts.showLongToast(active ? 'INSOMNIA_DEACTIVATED' : 'INSOMNIA_ACTIVATED');
    const change = active ? this.insomnia.allowSleepAgain() : this.insomnia.keepAwake(true);
    change.catch((error: unknown) => void this.log.warn('The screen does as it likes', error));
  }

  async getPosition(): Promise<void> {
    if (this.searchingForPosition) return;
    // Set before the wait, because a fix that comes through the hook meanwhile must already find
    // the flag. Without a `position` there is nothing to arm: the first fix draws the marker
    // anyway.
    this.isArmed = !!this.position;
    this.searchingForPosition = true;
    this.toasts.showShortToast('SEARCHING_FOR_NEW_POSITION');
    try {
      await this.locations.fetchLocation(true);
      this.toasts.showShortToast('NEW_POSITION_FOUND');
      this.settingsOpen = false;
    } catch (error) {
      this.log.warn('Can not fetch location', error);
      this.toasts.showLongToast('NEW_POSITION_NOT_FOUND');
    } finally {
      this.searchingForPosition = false;
    }
  }

  /** All places at once, and the user. */
  getOverview(): void {
    const points = this.poiManager?.POIs ?? [];
    if (!points.length || !this.map) return;
    // Corners of the circles are taken instead of their centres, so that whole circles fit into
    // the view. Three drawn places and the user make 4 circles and 8 points; a place without a
    // circle adds none.
    const circles = [...points.map(({ POI }) => POI), this.user].flatMap((drawn) => drawn?.circle ?? []);
    const target = circles.flatMap((circle) => Object.values(circle.getBounds()));
    const move = { target, duration: 1000, padding: 20 };
    if (this.animate) this.map.animateCamera(move);
    else this.map.moveCamera(move);
    // Outside the mode `overview` the camera lets go of the user, or the next fix would zoom back
    // to him and undo the wide view.
    this.focused = this.mode === 'overview';
  }

  resetFocus(): void {
    this.focused = true;
    if (this.mode === 'overview') this.getOverview();
    else this.moveCenter(this.user?.marker?.getPosition() ?? this.mapCenter);
  }

  onLockScreenDragStart(): void {
    if (this.time.tempLock('NATIVE_MAP', HINT_EVERY_MS)) return;
    // If the lock lets drags through at 0 and 2000 ms, the first timer would hide the hint at
    // 2500, half a second after the second drag. Cleared, it leaves the hint up until 4500.
    clearTimeout(this.hintTimer);
    this.showLockScreenInfo = true;
    this.hintTimer = setTimeout(() => (this.showLockScreenInfo = false), HINT_MS);
  }

  private get styles() {
    return this.themes.isDark ? DARK_STYLE : LITE_STYLE;
  }

  private render(): void {
    const map = this.plugin.getMap(this.element.nativeElement, {
      styles: this.styles,
      controls: { compass: false, indoorPicker: false },
    });
    if (!map) return;
    this.map = map;
    // `showSatellite` starts as false, so one toggle switches it on. The toggle needs `this.map`,
    // which is why that is set first.
    if (this.storage.get()) this.toggleSatelliteView();
    // After a drag by hand, later fixes still move the marker but not the camera, until focus is
    // set again.
    map.on(this.plugin.getEvents().MAP_DRAG_START, () => setTimeout(() => (this.focused = false)));
    this.plugin.setBackground(this.themes.isDark ? DARK_LAND : 'white');
    this.addPOIs(map);
    if (this.mode === 'edit') this.movePosition(this.position);
    else {
      this.checkLastLocation();
      // Except in the mode `overview`, `moveCenter` has by now stored a known position here; the
      // first place steps in where neither that nor an input exists.
      this.mapCenter ??= this.poiManager?.POIs[0];
      this.moveCenter(this.mapCenter);
    }
    if (this.mode === 'overview') this.getOverview();
  }

  private addPOIs(map: MapView): void {
    if (!this.poiManager) return;
    for (const point of this.poiManager.POIs) {
      point.POI = draw(map, { ...point, position: toLatLng(point) });
      if (point.checked) drawAsVisited(point);
    }
    this.poiManager.controls.markAsVisited = drawAsVisited;
  }

  /** An old position centres the map; only a fresh one tells where the user is. */
  private checkLastLocation(): void {
    const { currentPosition } = this.locations;
    if (!currentPosition) return;
    this.moveCenter(currentPosition);
    // A fix 45 s old (45,000 < 60,000) sets the marker; one 90 s old just centres the map. A
    // timestamp that cannot be parsed gives NaN, compares as false and so counts as old.
    if (Date.now() - Date.parse(currentPosition.timestamp) < RECENT_MS) this.movePosition(currentPosition);
  }

  private moveCenter(place?: Place): void {
    if (!place || !this.map || !this.focused || this.mode === 'overview') return;
    this.mapCenter = place;
    this.map.moveCamera({ target: toLatLng(place), zoom: NEAR_ZOOM, bearing: 0, tilt: 0 });
  }

  private movePosition(found?: Position): void {
    const isEdited = this.mode === 'edit';
    if (!found || !this.map || this.mode === 'overview') return;
    // While editing, a fix must not pull away the marker that stands already, unless `getPosition`
    // has armed it, and then for one fix.
    if (isEdited && this.user && !this.isArmed) return;
    // The first marker of an edit stands at the place being edited, if there is one, and not at
    // the fix that happened to arrive.
    const position = isEdited && !this.user ? (this.position ?? found) : found;
    this.isArmed = false;
    if (this.user) {
      this.user.marker?.setPosition(toLatLng(position));
      this.user.circle?.setRadius(position.accuracy ?? 0);
    } else this.addUser(this.map, position, isEdited);
    // Has to follow `setRadius`, since it copies the circle's radius into `accuracy`; the other
    // way round the old radius would be written.
    this.updateModel();
    this.moveCenter(position);
  }

  private addUser(map: MapView, position: Position, isEdited: boolean): void {
    this.user = draw(map, {
      position: toLatLng(position),
      radius: position.accuracy,
      icon: this.icons.ICON.PIN,
      label: 'YOU_ARE_HERE',
      description: isEdited ? 'DRAG_MARKER' : undefined,
    });
    this.user.marker?.on(this.plugin.getEvents().MARKER_DRAG_END, () => this.updateModel());
    if (isEdited) this.user.marker?.setDraggable(true);
  }

  private updateModel(): void {
    const place = this.user?.marker?.getPosition();
    if (!place) return;
    const fields = { latitude: place.lat, longitude: place.lng, accuracy: this.user?.circle?.getRadius() };
    // A `position` that exists is changed in place without an event, so a screen that shares the
    // object sees the new numbers there. The event is sent when the object is created here.
    if (this.position) Object.assign(this.position, fields);
    else this.positionChange.emit((this.position = new Position(fields)));
  }
}

function toLatLng(place: Place): LatLng {
  // The key `lat` tells the two shapes apart. Anything else must have both coordinates by now, as
  // `!` checks nothing at run time.
  return 'lat' in place ? place : { lat: place.latitude!, lng: place.longitude! };
}
