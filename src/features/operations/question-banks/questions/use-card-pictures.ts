/** Steps a card through the dictionary's pictures for its word, and saves the one that is chosen. */
import { reactive, watch } from 'vue'
import { questionTargetWord } from '@/model/level-test/paper/word-choice'
import {
  GENERIC_PICTURE,
  nextPictureHintCandidate,
  pictureHintForWord,
  vocabImagePathForWord,
} from '@/model/level-test/pictures/picture-hints'
import type { CefrQuestion } from '@/model/level-test/questions'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import { updateLocalBankQuestion } from '../bank-calls'
import type { BankManager } from '../bank-manager'
import { BRIEFLY } from './use-audit'

export function useCardPictures({ list, serverBank, feedback }: BankManager) {
  const saving = useAction<string>()
  /** By pool id: the picture that waits to be saved, and the steps taken to it. */
  const waiting = reactive(new Map<string, { picture: string; tick: number }>())
  // A card that leaves the page or gets another picture waits no longer. The others do, also when the list loads again.
  watch(list.questions, (cards, before) => {
    // A Map may lose entries while its keys are being walked, so no copy of them is needed.
    for (const poolId of waiting.keys()) {
      const [now, earlier] = [cards, before].map(each => each.find(card => card.poolId === poolId))
      if (!now || now.imageHint !== earlier?.imageHint) waiting.delete(poolId)
    }
  })

  // A picture that waits to be saved comes first, then the word's image, the stored picture and
  // the dictionary. A stored generic picture counts as none, so that it can't hide a better one
  // from the dictionary.
  function displayVocabEmoji(question: CefrQuestion): string {
    const word = questionTargetWord(question)
    const stored = question.imageHint === GENERIC_PICTURE ? '' : question.imageHint
    return (
      waiting.get(question.poolId)?.picture ||
      vocabImagePathForWord(word) ||
      stored ||
      pictureHintForWord(word, question.explain)
    )
  }

  // Stepping round to the picture that is already stored leaves nothing to save, although the
  // entry stays and keeps its place in the sequence.
  function hasRegenPending({ poolId, imageHint }: CefrQuestion): boolean {
    return waiting.has(poolId) && waiting.get(poolId)?.picture !== imageHint
  }

  function regenOnCard(question: CefrQuestion): void {
    const word = questionTargetWord(question)
    if (!word) return showToast('无法识别单词', BRIEFLY)
    // The first step starts from the stored picture with tick 0. Later ones go on from the waiting
    // picture, with tick 1, 2 and so on.
    const { picture: current = question.imageHint, tick = 0 } = waiting.get(question.poolId) ?? {}
    const picture = nextPictureHintCandidate(word, question.explain, [], 0, { current, tick })
    // A generic result is not kept, so the card goes on showing what it had and the tick doesn't
    // advance.
    if (picture === GENERIC_PICTURE) showToast(`词典暂无：${word}`, BRIEFLY)
    else waiting.set(question.poolId, { picture, tick: tick + 1 })
  }

  function saveRegenOnCard(question: CefrQuestion): void {
    const { poolId } = question
    // Fixed before the request starts, so the card later receives the same picture that was sent,
    // even if another step was taken meanwhile.
    const fields = { imageHint: waiting.get(poolId)?.picture, vocabWord: questionTargetWord(question) }
    void saving.act(
      async () => {
        const bankKey = await serverBank.ensureServerBank()
        if (!bankKey) return
        await updateLocalBankQuestion(bankKey, poolId, fields)
        list.changeCards([poolId], fields)
        // Reached only after the server has accepted the picture. After a failure, or without a
        // bank key, it goes on waiting and can be saved again.
        waiting.delete(poolId)
        feedback.showCardFeedback([poolId], '✓ 配图已保存')
      },
      { mark: poolId, failed: '保存失败', toast: BRIEFLY },
    )
  }

  return { saveRegenId: saving.busyWith, displayVocabEmoji, hasRegenPending, regenOnCard, saveRegenOnCard }
}
