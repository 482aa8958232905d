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
