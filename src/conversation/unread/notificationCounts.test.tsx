import { renderHook } from "@testing-library/react-native";
import { act } from "react";
import { useNotificationCounts } from "@/data/realtime/notificationCounts";
import { appState } from "@/platform/appState.node";
import { useObserveNotificationCount } from "./notificationCounts";

test("what a screen shows is seen while the app is in front, also what arrives meanwhile", async () => {
  const cleared: unknown[] = [];
  useNotificationCounts.setState({ send: (request) => cleared.push(request) });
  const count = (revision: string, friend_requests: number) =>
    act(() => useNotificationCounts.getState().apply({ revision, counts: { friend_requests } }));

  await count("9", 0);
  await renderHook(() => useObserveNotificationCount("friend_requests"));
  expect(cleared).toHaveLength(0);
  await count("10", 2);
  expect(cleared).toEqual([{ type: "notification_counts", mode: "clear", key: "friend_requests" }]);

  await act(() => appState.set(false));
  await count("11", 1);
  await count("9", 7);
  expect(cleared).toHaveLength(1);
  await act(() => appState.set(true));
  expect(cleared).toHaveLength(2);
});

test("what was looked at without a connection is told to the server later, unless more has come since", async () => {
  const store = useNotificationCounts.getState;
  act(() => store().reset());
  act(() => store().apply({ revision: "1", counts: { "being:1": 2, "being:2": 1, "being:3": 4 } }));
  act(() => store().disconnect());
  for (const key of ["being:1", "being:2"]) {
    const { unmount } = await renderHook(() => useObserveNotificationCount(key));
    await unmount();
  }
  expect(store().counts).toEqual({ "being:3": 4 });

  const cleared: unknown[] = [];
  act(() => store().apply({ revision: "5", counts: { "being:1": 2, "being:2": 3, "being:3": 4 } }));
  expect(store().counts).toEqual({ "being:2": 3, "being:3": 4 });
  act(() => useNotificationCounts.setState({ send: (request) => cleared.push(request) }));
  expect(cleared).toContainEqual({ type: "notification_counts", mode: "clear", key: "being:1" });
});
