import { later, listen } from 'phone/bridge/browser';
import { place } from 'phone/bridge/place';
import { MapType, NativeMap, type StyleRule } from 'phone/map/NativeMap';

/** Draws a map and its changes. */
export interface MapView {
  update(): void;
  remove(): void;
}

declare global {
  interface Window {
    /** Put there by the script that draws maps, which is loaded with the first one. */
    drawMap?: (map: NativeMap) => MapView;
  }
}

const SCRIPT = 'assets/phone/map.js';

/** The native maps view. Gives the list of the maps that are shown. */
export function maps(): NativeMap[] {
  const shown: NativeMap[] = [];
  let script: Promise<void> | undefined;
  let background = 'white';

  function getMap(element: HTMLElement, options: { styles?: StyleRule[] } = {}): NativeMap {
    let view: MapView | undefined;
    let isChanged = false;
    const update = () => {
      if (isChanged) return;
      isChanged = true;
      later(() => {
        isChanged = false;
        view?.update();
      });
    };
    const remove = () => {
      view?.remove();
      shown.splice(shown.indexOf(map), 1);
    };
    const map = new NativeMap(element, options, background, update, remove);
    shown.push(map);
    void (script ??= load(SCRIPT)).then(() => {
      if (shown.includes(map)) view = window.drawMap!(map);
    });
    return map;
  }

  place('plugin.google.maps', {
    Map: { getMap },
    MapTypeId: MapType,
    event: { MAP_DRAG_START: 'map_drag_start', MARKER_DRAG_END: 'marker_drag_end' },
    environment: {
      setBackgroundColor: (colour: string) => {
        background = colour;
        for (const map of shown) map.setBackground(colour);
      },
    },
  });
  return shown;
}

function load(src: string): Promise<void> {
  return new Promise((resolve) => {
    const script = Object.assign(document.createElement('script'), { src });
    listen(script, 'load', () => resolve());
    document.head.append(script);
  });
}
