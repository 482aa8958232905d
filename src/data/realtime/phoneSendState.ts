import { create } from "zustand";
import { withoutKey } from "@/core/shared/records";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";

/** The user's own phone message from the tap on send until its stored copy has arrived. */
export type PendingPhoneMessage = PhoneModeMessage & {
  user_id: string;
  delivery_status: "sending" | "accepted" | "failed";
};

/** Why a phone message failed, as the server reports it. */
export interface PhoneFailure {
  code?: string;
  reason?: string;
  support_code?: string;
  retryable?: boolean;
  actions?: unknown;
  [detail: string]: unknown;
}

export interface PhoneSendFailure extends PhoneFailure {
  beingId: string;
  /** The failure hasn't been brought to the user's attention yet. */
  notify: boolean;
}

interface PhoneSendState {
  /** Both by the message's client message id, which is its request id. */
  pendingByRequestId: Readonly<Record<string, PendingPhoneMessage>>;
  failedByRequestId: Readonly<Record<string, PhoneSendFailure>>;
  add(message: PendingPhoneMessage): void;
  acceptSubmission(requestId: string, userId: string, beingId: string): void;
  markFailed(requestId: string, beingId: string, failure: PhoneFailure): void;
  /** Records a failure that the user has seen before, from the stored message. */
  restoreFailure(requestId: string, beingId: string, failure: PhoneFailure): void;
  dismissFailures(beingId: string): void;
  remove(requestId: string): void;
  /** Drops the copies of messages that are stored by now, but for those whose send hasn't returned. */
  confirm(requestIds: readonly string[]): void;
  clearBeing(beingId: string): void;
}

export const usePhoneSendState = create<PhoneSendState>()((set) => ({
  pendingByRequestId: {},
  failedByRequestId: {},

  add: (message) =>
    set(({ pendingByRequestId }) => ({
      pendingByRequestId: { ...pendingByRequestId, [message.client_message_id]: message },
    })),

  acceptSubmission: (requestId, userId, beingId) =>
    set(({ pendingByRequestId }) => {
      const message = pendingByRequestId[requestId];
      const isTheirs = message?.user_id === userId && message.being_id === beingId;
      if (!isTheirs || message.delivery_status !== "sending") return {};
      return {
        pendingByRequestId: { ...pendingByRequestId, [requestId]: { ...message, delivery_status: "accepted" } },
      };
    }),

  markFailed: (requestId, beingId, failure) =>
    set(({ pendingByRequestId, failedByRequestId }) => {
      const message = pendingByRequestId[requestId];
      if (message && message.being_id !== beingId) return {};
      return {
        failedByRequestId: { ...failedByRequestId, [requestId]: { ...failure, beingId, notify: true } },
        pendingByRequestId: message
          ? { ...pendingByRequestId, [requestId]: { ...message, delivery_status: "failed" } }
          : pendingByRequestId,
      };
    }),

  restoreFailure: (requestId, beingId, failure) =>
    set(({ failedByRequestId }) => {
      if (failedByRequestId[requestId]) return {};
      return { failedByRequestId: { ...failedByRequestId, [requestId]: { ...failure, beingId, notify: false } } };
    }),

  dismissFailures: (beingId) =>
    set(({ failedByRequestId }) => {
      const isNew = (failure: PhoneSendFailure) => failure.beingId === beingId && failure.notify;
      if (!Object.values(failedByRequestId).some(isNew)) return {};
      const dismissed = Object.entries(failedByRequestId).map(
        ([requestId, failure]) => [requestId, isNew(failure) ? { ...failure, notify: false } : failure] as const,
      );
      return { failedByRequestId: Object.fromEntries(dismissed) };
    }),

  remove: (requestId) =>
    set(({ pendingByRequestId, failedByRequestId }) => ({
      pendingByRequestId: withoutKey(pendingByRequestId, requestId),
      failedByRequestId: withoutKey(failedByRequestId, requestId),
    })),

  confirm: (requestIds) =>
    set(({ pendingByRequestId }) => ({
      pendingByRequestId: requestIds
        .filter((requestId) => pendingByRequestId[requestId]?.delivery_status !== "sending")
        .reduce(withoutKey, pendingByRequestId),
    })),

  clearBeing: (beingId) =>
    set(({ pendingByRequestId, failedByRequestId }) => {
      const id = beingId.trim();
      const pending = Object.entries(pendingByRequestId).flatMap(([key, { being_id }]) => (being_id === id ? key : []));
      const failed = Object.entries(failedByRequestId).flatMap(([key, { beingId }]) => (beingId === id ? key : []));
      return {
        pendingByRequestId: pending.reduce(withoutKey, pendingByRequestId),
        failedByRequestId: [...pending, ...failed].reduce(withoutKey, failedByRequestId),
      };
    }),
}));
