import { takeTime } from 'phone/testing/takeTime';
import { type ServerTime, TestClock } from 'phone/testing/TestClock';
import { watchPage } from 'phone/testing/watchPage';

// Runs in a page before all its other scripts.

declare global {
  interface Window {
    /** Only on the page of a test that moves the time on. */
    testClock: TestClock;
  }
}

const ADDRESS = '/dev/clock';
const FRAME_MS = 16;

if (location.protocol.startsWith('http')) window.testClock = start();

function start(): TestClock {
  const clock = new TestClock(serverTime(), takeServerAlong());
  takeTime(clock);
  takeFrames(clock);
  watchPage(clock.underWay);
  return clock;
}

/** A page that is loaded anew finds the time where it was. */
function serverTime(): number {
  const request = new XMLHttpRequest();
  request.open('POST', ADDRESS, false);
  request.setRequestHeader('Content-Type', 'application/json');
  request.send('{}');
  return (JSON.parse(request.responseText) as { time: number }).time;
}

function takeServerAlong(): (time?: number) => Promise<ServerTime> {
  const send = window.fetch.bind(window);
  return async (time) => {
    const headers = { 'Content-Type': 'application/json' };
    const reply = await send(ADDRESS, { method: 'POST', headers, body: JSON.stringify({ time }) });
    return (await reply.json()) as ServerTime;
  };
}

function takeFrames(clock: TestClock): void {
  const request = window.requestAnimationFrame.bind(window);
  const cancel = window.cancelAnimationFrame.bind(window);
  const alarm = (draw: () => void) => {
    const frame = request(draw);
    return () => cancel(frame);
  };
  window.requestAnimationFrame = (draw) => clock.setTimer(() => draw(performance.now()), FRAME_MS, { alarm });
  window.cancelAnimationFrame = (frame) => clock.clearTimer(frame);
}
