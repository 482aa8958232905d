/** Trouble that the server makes for the next call, download or message of one kind. */
export interface Fault {
  /**
   * A call ("PullSync"), a download's resource ("being-avatars"), a message to the device ("sync_changes") or one from
   * it ("client.user_message").
   */
  at: string;
  /**
   * - "delay": it passes `ms` later; messages may then overtake each other.
   * - "drop": it never arrives.
   * - "repeat": it arrives twice.
   * - "refuse": a call or a download fails, a call with this `reason`.
   * - "lose_answer": the work is done, then the connection breaks.
   */
  does: "delay" | "drop" | "repeat" | "refuse" | "lose_answer";
  /** How often; once when absent. */
  times?: number;
  /** How many pass untouched before the first fault. */
  skip?: number;
  ms?: number;
  reason?: string;
  /** The protocol's code of a refused call, such as "unavailable". */
  code?: string;
}

export class Faults {
  private planned: Fault[] = [];

  plan(fault: Fault): void {
    this.planned.push({ times: 1, skip: 0, ...fault });
  }

  clear(): void {
    this.planned = [];
  }

  take(at: string): Fault | undefined {
    const fault = this.planned.find((candidate) => candidate.at === at);
    if (!fault) return undefined;
    if (fault.skip) {
      fault.skip -= 1;
      return undefined;
    }
    fault.times = (fault.times ?? 1) - 1;
    if (fault.times <= 0) this.planned.splice(this.planned.indexOf(fault), 1);
    return fault;
  }
}
