/** What the phone's pickers, scanner and recorder tell the person. */
import { phoneLanguage } from '../texts'

/**
 * Chinese stands first and English second in each pair; mediaText picks by position, so a new
 * entry must keep that order.
 */
const TEXTS = {
  aim: ['把二维码放进框里', 'Hold the code inside the frame'],
  noCamera: ['相机打不开，可以从相册选一张', 'The camera won’t open. You can choose a picture'],
  cameraRefused: ['没有相机权限，可以从相册选一张', 'The camera is not allowed. You can choose a picture'],
  noCode: ['这张图片里没有找到二维码', 'No code found in that picture'],
  onlyFirst: ['最多选 {n} 个，只取了前 {n} 个', 'Only the first {n} were taken'],
  videoTooLong: ['视频最长 {n} 秒', 'Videos can be up to {n} seconds long'],
  otherFile: ['请选择 {n} 文件', 'Please choose a {n} file'],
  noMicrophone: ['麦克风打不开，请检查后重试', 'The microphone won’t open. Check it and try again'],
  interrupted: ['录音被打断，请重试', 'The recording was interrupted. Please try again'],
} as const

export type MediaText = keyof typeof TEXTS

export function mediaText(key: MediaText, n: string | number = ''): string {
  // Every language but 'en' gets the Chinese text. The Chinese onlyFirst holds {n} twice, so
  // replacing just the first would leave a bare mark; without n, marks vanish.
  return TEXTS[key][phoneLanguage() === 'en' ? 1 : 0].replaceAll('{n}', String(n))
}
