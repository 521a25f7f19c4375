// @ts-nocheck
// Runs on the browser's sound thread, which takes plain JavaScript only: collects what the microphone hears as 16-bit
// samples and hands them over in frames. Any message asks for the last, shorter frame; null follows it.
const FRAME_SAMPLES = 2048

class SampleReader extends AudioWorkletProcessor {
  frame = new Int16Array(FRAME_SAMPLES)
  filled = 0
  open = true

  constructor() {
    super()
    this.port.onmessage = () => {
      this.open = false
      this.send()
      this.port.postMessage(null)
    }
  }

  process([[samples = []]]) {
    for (const sample of this.open ? samples : []) {
      this.frame[this.filled++] = Math.max(-1, Math.min(1, sample)) * 32767
      if (this.filled === FRAME_SAMPLES) this.send()
    }
    return this.open
  }

  send() {
    if (this.filled > 0) this.port.postMessage(this.frame.slice(0, this.filled))
    this.filled = 0
  }
}

registerProcessor('sample-reader', SampleReader)
