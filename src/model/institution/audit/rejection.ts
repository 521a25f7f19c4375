/** Characters of the reason for which staff send the submission of a school or a service back. */
export const REJECT_REASON_LENGTH = 500

/** Said in place of a reason that was left empty. */
export const USUAL_REJECT_REASON = '请修改后重新提交'
