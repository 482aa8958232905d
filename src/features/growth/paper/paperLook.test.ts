import { paperLook } from "./paperLook";

test("a cover opens the work, and its layout holds from the second page on", () => {
  const work = { kind: "album", coverAssetKey: "cover-together", layoutAssetKey: "album-margins" };
  expect(paperLook(work, 0)).toMatchObject({ isCover: true, margin: 36, picture: "theme-window" });
  expect(paperLook(work, 1)).toMatchObject({ isCover: false, margin: 56, picture: "bg-linen" });
  expect(paperLook({ kind: "quote", coverAssetKey: "", layoutAssetKey: "" }, 0)).toMatchObject({
    hasRule: false,
    margin: 26,
    picture: "",
  });
});
