/** The few words that the phone itself says: on its own buttons, in the language that the app has set. */
import { ref } from 'vue'
import { topPage } from './pages/stack'

type PhoneLanguage = 'zh-Hans' | 'en'

const language = ref<PhoneLanguage>('zh-Hans')

/** The app calls this at its start and whenever its language changes; open dialogs follow. */
export function setPhoneLanguage(code: PhoneLanguage): void {
  language.value = code
}

/** The phone's own layers stand over the page in front, and speak as it does. */
export function phoneLanguage(): PhoneLanguage {
  return topPage()?.route.language === 'zh' ? 'zh-Hans' : language.value
}

const TEXTS = {
  cancel: ['取消', 'Cancel'],
  back: ['返回', 'Back'],
  confirm: ['确定', 'OK'],
  done: ['完成', 'Done'],
  fromAlbum: ['从相册选择', 'Choose from album'],
  takePhoto: ['拍照', 'Take photo'],
  recordVideo: ['拍摄', 'Record video'],
  saveImage: ['保存图像', 'Save image'],
  imageSaved: ['保存图像到相册成功', 'Saved to album'],
  imageNotSaved: ['保存图像到相册失败', 'Failed to save image'],
} as const

export function phoneText(key: keyof typeof TEXTS): string {
  return TEXTS[key][phoneLanguage() === 'en' ? 1 : 0]
}
