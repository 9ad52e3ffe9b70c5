/** A picture to recognise: a corridor at night with the time it was taken. */
export async function drawPicture(width: number, height: number, quality: number): Promise<Blob> {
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
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('No picture'))), 'image/jpeg', quality / 100),
  );
}
