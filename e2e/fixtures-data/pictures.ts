/** A quiet landscape drawn on the spot, so that no picture file is kept for looking at pictures. */
export function aPicture(width: number, height: number, hue = 20): string {
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = [width, height];
  const surface = canvas.getContext("2d")!;
  const sky = surface.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, `hsl(${hue + 190} 45% 62%)`);
  sky.addColorStop(0.62, `hsl(${hue} 75% 82%)`);
  surface.fillStyle = sky;
  surface.fillRect(0, 0, width, height);
  surface.fillStyle = `hsl(${hue + 20} 95% 92%)`;
  surface.beginPath();
  surface.arc(width * 0.66, height * 0.44, Math.min(width, height) * 0.09, 0, 2 * Math.PI);
  surface.fill();
  for (let ridge = 0; ridge < 4; ridge++) {
    surface.fillStyle = `hsl(${hue + 200 - ridge * 12} ${24 + ridge * 5}% ${52 - ridge * 10}%)`;
    surface.beginPath();
    surface.moveTo(0, height);
    for (let x = 0; x <= width; x += width / 60) {
      const wave = Math.sin((x / width) * (5 + ridge * 2) + ridge * 2.3) + Math.sin((x / width) * 13 + ridge) / 3;
      surface.lineTo(x, height * (0.58 + ridge * 0.1) - wave * height * 0.05);
    }
    surface.lineTo(width, height);
    surface.fill();
  }
  return canvas.toDataURL("image/jpeg", 0.9);
}
