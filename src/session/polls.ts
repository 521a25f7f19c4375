/** The two polls of the foreground. They stand here so that whatever ends a session can stop them. */
function createPoll() {
  let timer: ReturnType<typeof setInterval> | undefined
  return {
    /** A running one is replaced. */
    start(task: () => void, ms: number): void {
      clearInterval(timer)
      timer = setInterval(task, ms)
    },
    stop(): void {
      clearInterval(timer)
      timer = undefined
    },
  }
}

export const profilePoll = createPoll()
export const notificationPoll = createPoll()

export const stopProfilePolling = profilePoll.stop
export const stopNotificationSummaryPolling = notificationPoll.stop
