import { ApiError } from '@/api/api-error'
import { localText } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { FILE_GONE, isConnectionFailure } from './upload-core'

/** The network has failed, not the file: another try may get through. */
export const isCutOff = (error: unknown) =>
  isConnectionFailure(error) || (error instanceof ApiError && !error.statusCode && error.code !== FILE_GONE)

/** Uploads that fail side by side share it. */
let question: Promise<boolean> | undefined

function askOnce(): Promise<boolean> {
  question ??= showDialog({
    title: localText(['网络中断，上传失败', 'The upload was cut off']),
    text: localText(['选好的文件还在，要再传一次吗？', 'Your files are still here. Upload them again?']),
    confirmText: localText(['再试一次', 'Try again']),
    cancelText: localText(['放弃', 'Discard']),
  }).finally(() => (question = undefined))
  return question
}

/**
 * What was picked, cropped and framed isn't lost to a bad connection: the person may have it sent once more. A loading
 * indicator belongs inside `upload`, or it would lie over the question.
 */
export async function askingToRetry<Answer>(upload: () => Promise<Answer>): Promise<Answer> {
  try {
    return await upload()
  } catch (error) {
    if (!isCutOff(error) || !(await askOnce())) throw error
    return askingToRetry(upload)
  }
}
