import { renderHook } from "@testing-library/react-native";
import { act } from "react";
import { useMessageWindow } from "./useMessageWindow";

const itemKey = (item: number) => `row ${item}`;
const list = (count: number) => Array.from({ length: count }, (_, index) => index);
type Options = { data: number[]; targetId?: string; initialPageSize?: number };
const open = (initialProps: Options) =>
  renderHook((props: Options) => useMessageWindow({ scopeKey: "one", itemKey, ...props }), { initialProps });

test("the window begins with the newest rows, grows at both ends and begins anew when its first row is gone", async () => {
  const data = list(100);
  const { result, rerender } = await open({ data, initialPageSize: 12 });
  const span = () => [result.current.viewport.data[0], result.current.viewport.data.at(-1)];
  const older = () => result.current.viewport.history!;
  expect([...span(), older().hasOlder]).toEqual([88, 99, true]);

  await rerender({ data: [...data, 100], initialPageSize: 12 });
  expect(span()).toEqual([88, 100]);
  await act(() => {
    const { loadOlder } = older();
    loadOlder();
    loadOlder();
  });
  expect(span()).toEqual([58, 100]);
  await act(() => older().loadOlder());
  await act(() => older().loadOlder());
  expect([...span(), older().hasOlder]).toEqual([0, 100, false]);
  await act(() => result.current.reset());
  expect(span()).toEqual([89, 100]);
  await rerender({ data: data.filter((item) => item !== 89), initialPageSize: 12 });
  expect(span()).toEqual([87, 99]);
});

// Columns: number of rows, target row, index of the window's first row, its size, rows drawn first, and the target's
// key.
test.each([
  [100, 10, 10, 90, 10, "row 10"],
  [100, 95, 70, 30, 30, "row 95"],
  [20, 0, 0, 20, 10, "row 0"],
  [100, 500, 0, 100, 30, ""],
])("of %i rows with target %i the window begins at %i", async (count, target, first, size, drawn, key) => {
  const { result } = await open({ data: list(count), targetId: `row ${target}` });
  const { viewport, targetKey } = result.current;
  expect([viewport.data[0], viewport.data.length, viewport.initialNumToRender, targetKey]).toEqual([
    first,
    size,
    drawn,
    key,
  ]);
});
