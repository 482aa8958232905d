import { attributesWithoutAddresses, withoutAddresses } from "./addresses.web";

const address = "url(https://elsewhere.example/)";
/** Stands for an animated value, which may turn into any text. */
const moving = new (class Value {
  __attach() {}
})();

it("keeps every look in the browser but what leads to an address", () => {
  const looks = {
    backgroundImage: "linear-gradient(red, blue)",
    transform: [{ translateX: moving }],
    shadowOffset: { width: 1, height: 2 },
    opacity: moving,
    stroke: moving,
  };
  const leads = {
    background: address,
    mask: moving,
    WebkitBoxReflect: moving,
    fill: [address],
    cursor: "\\75rl(//elsewhere.example)",
    color: `red; mask: ${address}`,
  };
  expect(withoutAddresses([{ ...looks, ...leads }, [looks]])).toEqual([looks, [looks]]);

  expect(withoutAddresses({ outputRange: [address, "red"] })).toEqual({ outputRange: ["red"] });

  const drawn = { fill: "url(#sky)", stroke: moving, accessibilityLabel: address, children: address };
  const given = { ...drawn, mask: address, filter: moving, style: [looks, leads] };
  expect(attributesWithoutAddresses(given, withoutAddresses)).toEqual({ ...drawn, style: [looks, {}] });
});
