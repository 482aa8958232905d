import { AVATAR_SIDE, type SquareComposition } from "./cropImage";

async function compose({ uri, placement, color }: SquareComposition): Promise<string> {
  const image = await createImageBitmap(await (await fetch(uri)).blob());
  const canvas = new OffscreenCanvas(AVATAR_SIDE, AVATAR_SIDE);
  const surface = canvas.getContext("2d")!;
  surface.fillStyle = color;
  surface.fillRect(0, 0, AVATAR_SIDE, AVATAR_SIDE);
  const [x, y, width, height] = [placement.x, placement.y, placement.width, placement.height].map(
    (of) => of * AVATAR_SIDE,
  ) as [number, number, number, number];
  surface.drawImage(image, x, y, width, height);
  image.close();
  return URL.createObjectURL(await canvas.convertToBlob({ type: "image/png" }));
}

/** A browser can't capture its elements, but it can draw on a canvas. */
export const useSquareComposer = () => ({ compose, element: null });
