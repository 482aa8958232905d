import { createSettingsReceiver } from "./settingsReceiver";

test("settings that never fit are asked for at once, then ever more rarely", async () => {
  jest.useFakeTimers();
  const ask = jest.fn();
  const receiver = createSettingsReceiver(ask);
  const receive = () => receiver.receive({ mode: "patch", revision: "999", from_revision: "998", items: {} });
  await receive();
  expect(ask).toHaveBeenCalledTimes(1);
  for (let second = 0; second < 60; second++) {
    for (let time = 0; time < 10; time++) await receive();
    await jest.advanceTimersByTimeAsync(1000);
  }
  // After 2, 4, 8, 16 and 32 seconds.
  expect(ask.mock.calls.length).toBeLessThanOrEqual(6);

  receiver.reset();
  await receive();
  expect(ask.mock.calls.length).toBeLessThanOrEqual(7);
  receiver.reset();
  jest.useRealTimers();
});
