import { createRequestIds } from "./requestIds";

test("a request keeps its ids until its content changes or it has succeeded", () => {
  const requests = createRequestIds();
  const [id, image] = requests.idsFor(["hello", 1n], 2);
  expect(image).not.toBe(id);
  expect(requests.idsFor(["hello", 1n], 2)).toEqual([id, image]);
  const changed = requests.idFor(["hello", 2n]);
  expect(changed).not.toBe(id);
  requests.succeeded();
  expect(requests.idFor(["hello", 2n])).not.toBe(changed);
});
