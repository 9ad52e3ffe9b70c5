import { CameraRequest } from 'core/utils/camera/CameraService';
import { CameraSettings } from 'core/utils/tokens/CAMERA_SETTINGS';

/** From which quality on a compressed picture may be how large. */
const LARGEST_PX = [
  { quality: 90, size: 3500 },
  { quality: 70, size: 3000 },
  { quality: 50, size: 2500 },
  { quality: 30, size: 2000 },
  { quality: 0, size: 1500 },
];
const BEST_QUALITY = 80;

/** A picture must get through a weak connection: the lower the quality, the smaller it is. */
export function limitSize(settings: CameraSettings): CameraRequest {
  if (!settings.bCompress || !settings.nQuality) return settings;
  const { quality, size } = LARGEST_PX.find(({ quality }) => settings.nQuality >= quality)!;
  const nQuality = quality === 90 ? BEST_QUALITY : settings.nQuality;
  return { ...settings, nQuality, maxWidth: size, maxHeight: size };
}
