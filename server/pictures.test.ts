import { photoFor, readPhoto, windowViews, type Photo } from "./pictures";

test("an illustration shows what is told, and none comes twice while there are others", () => {
  const told: [string, Photo][] = [
    ["“你的船还在。”她说，“汤还热着，吃完再走。”", "noodles"],
    ["盐粒跳上桌子，一屁股坐在你的手背上。那只猫很少这样。", "cat"],
    ["Snow lies on the platform, and not a single footprint.", "station"],
    ['"Ticket, please," says the conductor.', "carriage"],
  ];
  for (const [text, photo] of told) expect(photoFor(text)).toBe(photo);
  // "Research" contains the letters of "sea", but has nothing to do with it.
  expect(photoFor("Research.", { around: "She keeps a lighthouse." })).toBe("lighthouse");

  const shown: Photo[] = [];
  for (let i = 0; i < 18; i += 1) shown.push(photoFor("下雨了", { shown }));
  expect(shown[0]).toBe("rain");
  expect(new Set(shown).size).toBe(18);
  expect(photoFor("下雨了", { shown })).toBe("rain");
  for (const name of [...shown, ...windowViews]) expect(readPhoto(name).toString("latin1", 8, 12)).toBe("WEBP");
});
