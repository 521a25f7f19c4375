import { showDialog, type DialogOptions } from '@/phone/layers/feedback'

export const confirmRemoval = (question: DialogOptions) => showDialog({ ...question, isHarmful: true })
