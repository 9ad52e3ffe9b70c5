/*
 * Builds a map with a marker and a circle bound to it on the trial phone's page, then drags with
 * the mouse. The handlers leave flags on the page's window, and the test waits for these flags or
 * checks that they are still unset.
 */
import { inPage, useTrialPhone } from 'phone/testing/trialPhone';

const trial = useTrialPhone();

it('draws a map that takes its markers at once, and tells the app where one was dragged to', async () => {
  const page = await trial.open('android');
  const loaded = () => page.evaluate(() => 'drawMap' in window);
  // Before the first map the page has no drawMap, and the script below adds its marker right after
  // getMap without waiting for anything.
  expect(await loaded()).toBe(false);
  await inPage(
    page,
    `document.body.innerHTML = '<div id="map" style="height: 600px"></div>';
    const { Map, event } = plugin.google.maps;
    const map = Map.getMap(document.getElementById('map'), { styles: [] });
    const position = { lat: 51.3, lng: 9.5 };
    window.marker = map.addMarker({ position, icon: { url: 'pin.png', size: { width: 40, height: 40 } } });
    window.circle = map.addCircle({ center: position, radius: 50 });
    marker.bindTo('position', circle, 'center');
    marker.setDraggable(true);
    marker.on(event.MARKER_DRAG_END, () => (window.dragged = true));
    map.on(event.MAP_DRAG_START, () => (window.moved = true));
    await call((ok) => map.moveCamera({ target: position, zoom: 18 }, ok));`,
  );
  const drag = async (y: number) => {
    await page.mouse.move(195, y);
    await page.mouse.down();
    await page.mouse.move(150, y - 20, { steps: 4 });
    await page.mouse.move(95, y - 20, { steps: 4 });
    await page.mouse.up();
  };
  await drag(295); // the marker stands on the middle
  await page.waitForFunction('window.dragged');
  const { lat, lng } = await page.evaluate<{ lat: number; lng: number }>('marker.getPosition()');
  // The mouse went 100 pixels left and 20 up, so the longitude must fall and the latitude must
  // rise.
  expect(lng).toBeLessThan(9.4997);
  expect(lat).toBeGreaterThan(51.3);
  const south = await page.evaluate<number>('circle.getBounds().southwest.lat'); // it follows its marker
  // Six digits allow an error of 0.0000005 degrees, some 5 cm on the ground.
  expect(south).toBeCloseTo(lat - 50 / 111_320, 6);
  // A drag that begins on the marker must not count as one of the map; the next begins far below
  // it.
  expect(await page.evaluate('window.moved')).toBeUndefined();
  await drag(500);
  await page.waitForFunction('window.moved');
});
