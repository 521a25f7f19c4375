// @ts-nocheck
// Runs on the browser's sound thread, which takes plain JavaScript only: collects what the microphone hears as 16-bit
// samples and hands them over in frames. Any message asks for the last, shorter frame; null follows it.
const FRAME_SAMPLES = 2048
/** Firefox hands over nothing at all while the microphone is silent. */
const SILENCE = new Float32Array(128)

class SampleReader extends AudioWorkletProcessor {
  frame = new Int16Array(FRAME_SAMPLES)
  filled = 0
  open = true
  /** Samples of the microphone for one of ours, and how many lie between the last one heard and our next one. */
  step
  ahead = 0
  last = 0

  constructor({ processorOptions }) {
    super()
    this.step = sampleRate / processorOptions.sampleRate
    this.port.onmessage = () => {
      this.open = false
      this.send()
      this.port.postMessage(null)
    }
  }

  process([[samples = SILENCE]]) {
    for (const sample of this.open ? samples : []) {
      for (; this.ahead <= 1; this.ahead += this.step) this.add(this.last + (sample - this.last) * this.ahead)
      this.ahead--
      this.last = sample
    }
    return this.open
  }

  add(sample) {
    this.frame[this.filled++] = Math.max(-1, Math.min(1, sample)) * 32767
    if (this.filled === FRAME_SAMPLES) this.send()
  }

  send() {
    if (this.filled > 0) this.port.postMessage(this.frame.slice(0, this.filled))
    this.filled = 0
  }
}

registerProcessor('sample-reader', SampleReader)
