/** What the exam page says about a question, and about a paper that could not be made. */
import { getAppLocale, localText, t, type MessageKey } from '@/locale/lookup'
import type { CefrPaper } from '@/model/level-test/paper/assembly'
import { optionUsesImages } from '@/model/level-test/pictures/picture-hints'
import { ADDED_WORDS, cleanQuestionStem } from '@/model/level-test/question-texts'
import type { CefrQuestion } from '@/model/level-test/questions'
import { CEFR_SECTION_KEYS, cefrSectionLabelByLocale } from '@/model/level-test/sections'

export const sectionLabel = (key: string) => cefrSectionLabelByLocale(key, getAppLocale())

export function examLoadErrorText(paper?: Pick<CefrPaper, 'loadError' | 'serverReportedTotal' | 'sectionApproved'>) {
  const code = paper?.loadError ?? ''
  if (code === 'network') {
    const n = paper?.serverReportedTotal
    return n ? t('cefrPage.loadNetworkWithCount', { n }) : t('cefrPage.loadNetwork')
  }
  if (code === 'approved_empty') return t('cefrPage.loadApprovedEmpty')

  const missing = /^section_missing:(.*)/.exec(code)?.[1]?.split(',').filter(Boolean)
  if (missing?.length) {
    const sections = missing.map(sectionLabel).join(localText(['、', ', ']))
    return t('cefrPage.loadSectionMissing', { sections })
  }
  if (paper && code === 'paper_empty' && Object.values(paper.sectionApproved).some(count => count > 0)) {
    const detail = CEFR_SECTION_KEYS.map(key => sectionLabel(key) + paper.sectionApproved[key]).join(' ')
    return t('cefrPage.loadPaperPartial', { detail })
  }
  return t('cefrPage.loadFailed')
}

export function questionText(text: string): string {
  return Object.values(ADDED_WORDS).reduce((shown, added) => shown.replace(added[0], localText(added)), text)
}

export function typeLabelKey(question: CefrQuestion): MessageKey {
  const { stemMode, optionMode } = question.examDisplay ?? {}
  switch (question.type) {
    case 'image_match':
      return optionMode === 'image' ? 'cefrPage.typeImageTextImage' : 'cefrPage.typeTextImageText'
    case 'word_read':
      return stemMode === 'text' ? 'cefrPage.typeWordReadText' : 'cefrPage.typeWordReadImage'
    case 'letter_fill':
      return stemMode === 'image' ? 'cefrPage.typeSpellImage' : 'cefrPage.typeLetterFill'
    case 'word_fill':
      return stemMode === 'image' ? 'cefrPage.typeSpellImage' : 'cefrPage.typeWordSpell'
    default:
      return optionUsesImages(question) ? 'cefrPage.typeListenPickImage' : 'cefrPage.typeSingleChoice'
  }
}

/** The line under the picture of a reading or writing question. */
export function stemImageTipKey({ section, examDisplay }: CefrQuestion): MessageKey {
  if (section === 'writing') return 'cefrPage.stemTipWriting'
  return examDisplay?.optionMode === 'image' ? 'cefrPage.stemTipReadingImage' : 'cefrPage.stemTipReadingWord'
}

/** The word with its gaps; "" outside the writing section. */
export function writingFillDisplay({ section, fillDisplay, stem }: CefrQuestion): string {
  if (section !== 'writing') return ''
  const cleaned = cleanQuestionStem(stem)
  return fillDisplay || /[：:](.+)/s.exec(cleaned)?.[1]?.trim() || cleaned
}
