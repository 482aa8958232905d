type RowGrouping = { showDate: boolean; showTime: boolean; showAvatar: boolean; spacing: 0 | 3 | 10 };

const DATE_GAP_MS = 20 * 60 * 1000;
const minuteOf = (time: number) => Math.floor(time / 60_000);

type Grouped = {
  created_at: number;
  /** Identifies the speaker. */
  role: string;
  withdrawn?: boolean;
};

/** What a message of the phone shows, depending on the message above it. */
export function groupPhoneRow(row: Grouped, previous: Grouped | undefined, showTimes: boolean): RowGrouping {
  const showDate = !previous || row.created_at - previous.created_at >= DATE_GAP_MS;
  const isNewSpeaker = previous !== undefined && previous.role !== row.role;
  const isNewMinute = !previous || minuteOf(previous.created_at) !== minuteOf(row.created_at);
  const showTime = showTimes && !row.withdrawn && (isNewMinute || isNewSpeaker || Boolean(previous?.withdrawn));
  return {
    showDate,
    showTime,
    showAvatar: showTimes ? showTime : showDate || isNewSpeaker,
    spacing: showDate ? 0 : showTime || isNewSpeaker ? 10 : 3,
  };
}
