// Makes the sounds of the app anew: `node tools/sounds.js`. Needs the encoder `lame` on the path.
import { spawnSync } from 'node:child_process';

const RATE = 22050;
const FOLDER = 'www/assets/audio';

/** A bell: clear at once, then it fades. */
const bell = (hertz, start, seconds, loudness = 0.8) => ({ hertz, start, seconds, loudness, fades: true, edge: 0.25 });
/** A siren: as loud at its end as at its start, and rich in high tones, which a phone's speaker carries furthest. */
const siren = (hertz, start, seconds) => ({ hertz, start, seconds, loudness: 1.6, fades: false, edge: 0.9 });

const sounds = {
  beep: [bell(1760, 0, 0.18)],
  beep2: [bell(1319, 0, 0.14), bell(1976, 0.14, 0.2)],
  notification: [bell(784, 0, 0.5), bell(1175, 0.16, 0.6)],
  notification2: [bell(1047, 0, 0.25, 1), bell(1319, 0.18, 0.25, 1), bell(1568, 0.36, 0.5, 1)],
  notification3: [bell(1568, 0, 0.4), bell(1175, 0.18, 0.4), bell(1568, 0.36, 0.6)],
  alarm: Array.from({ length: 14 }, (_, i) => siren(i % 2 ? 2350 : 3150, i * 0.2, 0.2)),
  connection_lost: [siren(2800, 0, 0.12), siren(2800, 0.2, 0.12), siren(2100, 0.4, 0.25)],
  click: [bell(2400, 0, 0.03)],
  declick: [bell(1200, 0, 0.04)],
};

function render(tones) {
  const length = Math.max(...tones.map(({ start, seconds }) => start + seconds));
  const samples = new Float32Array(Math.ceil(length * RATE));
  for (const { hertz, start, seconds, loudness, fades, edge } of tones) {
    for (let i = 0; i < seconds * RATE; i++) {
      const time = i / RATE;
      const wave = Math.sin(2 * Math.PI * hertz * time) + (edge / 3) * Math.sin(6 * Math.PI * hertz * time);
      const ramp = Math.min(time / 0.003, (seconds - time) / 0.003, 1); // without it every tone begins with a crack
      const fade = fades ? Math.exp((-5 * time) / seconds) : 1;
      samples[Math.floor(start * RATE) + i] += (wave / (1 + edge / 3)) * loudness * ramp * fade;
    }
  }
  return Int16Array.from(samples, (sample) => Math.max(-1, Math.min(1, sample)) * 32767);
}

for (const [name, tones] of Object.entries(sounds)) {
  const raw = ['-r', '-s', String(RATE / 1000), '--bitwidth', '16', '-m', 'm'];
  const { status, error } = spawnSync('lame', ['--quiet', ...raw, '-b', '48', '-', `${FOLDER}/${name}.mp3`], {
    input: Buffer.from(render(tones).buffer),
  });
  if (status !== 0) throw error ?? new Error(`${name} could not be encoded`);
}
