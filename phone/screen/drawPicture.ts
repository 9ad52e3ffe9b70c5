/** A picture to recognise: a corridor at night with the time it was taken. */
export function drawPicture(width: number, height: number, quality: number): Blob {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d')!;
  const night = pen.createLinearGradient(0, 0, 0, height);
  night.addColorStop(0, '#1b2838');
  night.addColorStop(1, '#5a6b7d');
  pen.fillStyle = night;
  pen.fillRect(0, 0, width, height);
  pen.fillStyle = '#d9b36c';
  pen.fillRect(width * 0.42, height * 0.3, width * 0.16, height * 0.45);
  pen.fillStyle = '#ffffff';
  pen.font = `${Math.round(height / 14)}px system-ui, sans-serif`;
  pen.fillText(new Date().toLocaleString('en-GB'), width * 0.04, height * 0.94);
  // `toBlob` waits for an idle moment of the page, for seconds when it is busy. A camera doesn't.
  const [, bytes] = canvas.toDataURL('image/jpeg', quality / 100).split(',');
  return new Blob([Uint8Array.from(atob(bytes), (byte) => byte.charCodeAt(0))], { type: 'image/jpeg' });
}
